/** Pages of a few words and buttons, which need nothing but the host. */
import './plain-page.css';

export function showPlainPage(title: string, words: Element, buttons: [text: string, tapped: () => void][]) {
  document.title = title;
  const page = document.createElement('main');
  page.className = 'plain-page';
  page.append(words);
  for (const [text, tapped] of buttons) {
    const button = Object.assign(document.createElement('button'), { type: 'button' });
    button.textContent = text;
    button.addEventListener('click', tapped);
    page.append(button);
  }
  document.getElementById('app')!.append(page);
  return page;
}

export const words = (kind: 'h1' | 'p', text: string) =>
  Object.assign(document.createElement(kind), { textContent: text });

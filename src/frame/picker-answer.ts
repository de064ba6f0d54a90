/** What pages that are there to choose something from have in common. */
import { expectClose, isBusy } from '@/frame/commands';
import { currentWindow } from '@/shell/surface';

/** The value of a parameter of an address, wherever it stands; empty when it has none. */
export function textAfter(url: string, name: string): string {
  const [, text = ''] = new RegExp(`${name}=([^&]*)`).exec(url) ?? [];
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Answers whoever has opened the page, and closes it. A further tap on the page as it goes answers nobody. */
export function closeWith(answer: () => void, close = () => currentWindow()?.close()): void {
  if (isBusy()) return;
  expectClose();
  answer();
  close();
}

/** Hands what was chosen to the page that asked for it. */
export const answerOpener = (message: string, choice: unknown): void =>
  closeWith(() => app.sendMessage(message, choice));

/** The functions through which the host reaches into a page, and the page's message box. */

/**
 * Whether the script layer comes into the document for the first time (1), or has been there before or comes
 * too late (2).
 */
export function loadState(): 1 | 2 {
  if (location.__page__load__over__ || location.__plusready__) return 2;
  location.__plusready__ = true;
  return 1;
}

/** Raises the event from which every page starts. */
export function onPageFinish(): void {
  document.dispatchEvent(new Event('plusready', { bubbles: true, cancelable: true }));
}

/** Forgets a web view that is gone; the text is the JSON record of its `__uuid__`. */
export function evalPopWindow(text: string): void {
  let gone: { __uuid__: string } | null;
  try {
    gone = JSON.parse(text);
  } catch {
    return;
  }
  if (gone) window.host?.webview.__popWindow__(gone);
}

/** The box of a frame without an address doesn't show the page's own. */
export function alertWithoutAddress(text?: unknown): void {
  const frame = document.createElement('iframe');
  frame.style.display = 'none';
  frame.src = 'data:text/plain,';
  document.documentElement.appendChild(frame);
  try {
    frame.contentWindow?.alert(text);
  } finally {
    frame.remove();
  }
}

/** What pages that are there to choose something from have in common. */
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

/** Hands what was chosen to the page that asked for it, and closes this one. */
export function answerOpener(message: string, choice: unknown): void {
  app.sendMessage(message, choice);
  currentWindow()?.close();
}

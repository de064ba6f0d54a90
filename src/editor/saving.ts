/** Saves from the bottom bar: check, post, and what the server's answer asks for. */
import type { ToolButton } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

export interface BottomButton extends ToolButton {
  text?: string;
  /** "back", "mingxi" for a page of details, anything else to save. */
  type?: string;
}

declare global {
  interface Window {
    /** Runs a button of the bottom bar. */
    btmToolsBtnEvent(button: BottomButton): void;
    /** Asks the question in an answer; `origin` is what is posted again when the user agrees. */
    confirmDialog(answer: string, origin?: unknown): void;
  }
}

export async function runBottomButton(_page: EditorPage, _button: BottomButton): Promise<void> {}

export function askAgain(_page: EditorPage, _answer: string, _origin?: unknown): void {}

/** Buttons that are posted together with their row. */
import { plainCell } from '@/document/cells';
import { isBusy, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { runScript } from '@/frame/reply-steps';
import { asks } from '@/frame/server-questions';
import { endConsent, questionDialog } from '@/frame/second-confirmation';
import { tryLiteral } from '@/shell/literals';
import type { Cell, ListView } from '@/shell/page-document';
import { type Consent, consentValue, readQuestion } from '@/shell/questions';
import { currentWindow, windowDocument } from '@/shell/surface';
import { type CardItem, rowRecord } from './card';

declare global {
  interface Window {
    /** The button whose question is open. */
    buttonConfirmData?: CardItem;
  }
}

/** A page that asks the server's questions in a dialog of its own. */
interface AskingPage {
  $refs: { dialog?: Dialog };
}

/**
 * What the script of an answer leads to: it tells or refreshes something, or opens a further page, whose address it
 * declares first.
 */
export const followScript =
  (open: (address: string) => unknown) =>
  (script: string): unknown => {
    if (/^\s*app\.OpenUrl\(|ui\.toast\(|app\.RefreshPage\(/.test(script)) return runScript(script);
    const [, literal = ''] = /=\s*("(?:[^"\\]|\\.)*")/.exec(script) ?? [];
    const address = tryLiteral<string>(literal);
    return address ? open(address) : runScript(script);
  };

interface RowRequest {
  /** The list that the row stands in. */
  list?: ListView;
  /** The user's answer to the question of the server. */
  consent?: Consent;
  /** What becomes of a script in the answer. */
  follow?(script: string): unknown;
  /** What the user is asked, in place of the server's own words. */
  question?: string;
}

/** Posts a button with its row. Pages whose private script has no way of its own take this one. */
export async function requestRowButton(
  page: AskingPage,
  button: CardItem,
  { list, consent, follow = runScript, question }: RowRequest,
): Promise<void> {
  if (isBusy()) return;
  const { id, headers = [], rows = [] } = list ?? {};
  const { itemIdIndex = 0, callback, text, commitText = text } = button;
  const itemId = plainCell(button.itemId as Cell);
  const row = rows.filter((cells) => String(plainCell(cells[itemIdIndex])) === String(itemId)).pop();
  const values: [string, unknown][] = [
    ['buttontext', commitText],
    ['listviewid', id],
    ['currrowdata', JSON.stringify(row ? rowRecord(headers, row) : {})],
    ['keyfieldvalue', itemId],
    ['__msgid', callback],
    ['__syscurr_cmd_text', commitText],
    ...(consent ? [consentValue(consent)] : []),
  ];
  const { model, action } = windowDocument()?.body ?? {};
  const envelope = window.getParams(values, model, action);
  await runCommand({ url: currentWindow()?.url ?? '', envelope, button: {} }, [
    forgetQuestion,
    asks((answer) => askAboutButton(page, answer, button, question)),
    ({ script }) => void (script && follow(script)),
  ]);
}

/** The question belongs to one request: it ends with its answer, with a failure, and when the user cancels. */
export function forgetQuestion(): void {
  window.buttonConfirmData = undefined;
  endConsent();
}

function askAboutButton(page: AskingPage, answer: string, button: CardItem, question?: string): void {
  const { sign, text } = readQuestion(answer);
  window.buttonConfirmData = button;
  window.sysbreakscriptitem_ = sign;
  page.$refs.dialog?.creatDialog(questionDialog(question ?? text));
}

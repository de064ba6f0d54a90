/** Buttons that are posted together with their row. */
import { type CardItem, rowRecord } from '@/cards/card';
import { isBusy, runCommand } from '@/frame/commands';
import { asks, runScript } from '@/frame/reply-steps';
import { endConsent, questionDialog } from '@/frame/second-confirmation';
import { type Consent, consentValue, readQuestion } from '@/shell/questions';
import { currentWindow } from '@/shell/surface';
import type { ListPage } from './list-page';

/** Posts a button with its row. Pages whose private script has no way of its own take this one. */
export async function requestRowButton(page: ListPage, button: CardItem, consent?: Consent): Promise<void> {
  if (isBusy()) return;
  const { id, headers = [], rows = [] } = page.listview;
  const { itemId, itemIdIndex = 0, callback, text, commitText = text } = button;
  const row = rows.filter((cells) => String(cells[itemIdIndex]) === String(itemId)).pop();
  const values: [string, unknown][] = [
    ['buttontext', commitText],
    ['listviewid', id],
    ['currrowdata', JSON.stringify(row ? rowRecord(headers, row) : {})],
    ['keyfieldvalue', itemId],
    ['__msgid', callback],
    ['__syscurr_cmd_text', commitText],
    ...(consent ? [consentValue(consent)] : []),
  ];
  const { model, action } = page.qvml.body;
  const envelope = window.getParams(values, model, action);
  await runCommand({ url: currentWindow()?.url ?? '', envelope, button: {} }, [
    forgetQuestion,
    asks((answer) => askAboutButton(page, answer, button)),
    ({ script }) => runScript(script),
  ]);
}

/** The question belongs to one request: it ends with its answer, with a failure, and when the user cancels. */
export function forgetQuestion(): void {
  window.buttonConfirmData = undefined;
  endConsent();
}

function askAboutButton(page: ListPage, answer: string, button: CardItem): void {
  const { sign, text } = readQuestion(answer);
  window.buttonConfirmData = button;
  window.sysbreakscriptitem_ = sign;
  page.$refs.dialog?.creatDialog(questionDialog(text));
}

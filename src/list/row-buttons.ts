/** Buttons that the server lists in a cell, and that are posted together with their row. */
import { evaluate, unknownName } from '@/document/expressions';
import { isBusy, runCommand } from '@/frame/commands';
import { asks, runScript } from '@/frame/reply-steps';
import { endConsent, questionDialog } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import { type Consent, consentValue, readQuestion } from '@/shell/questions';
import { currentWindow } from '@/shell/surface';
import type { CardItem, ListCard } from './card';
import { cardCell, rowRecord } from './card-rows';
import type { ListPage } from './list-page';
import { textOf } from './row-cards';

const MARK = 'button:';

/** A condition reads the cells of the row as numbers, where they are some. */
function applies(condition: string, card: ListCard): boolean {
  const value = evaluate(
    condition,
    (name) => {
      const cell = cardCell(card, name);
      if (cell === undefined) return unknownName(name);
      const text = textOf(cell);
      return text === '' || Number.isNaN(Number(text)) ? text : Number(text);
    },
    false,
  );
  return typeof value === 'number' ? value !== 0 : value === true;
}

/** The buttons in a text like "button:[修改,@complete][删除,@deletePower&&@complete,1]" that the row has. */
export function rowButtons(text: string, card: ListCard, key = 'id'): CardItem[] {
  const [, list = ''] = text.split(MARK);
  const itemIdIndex = card.sourceData.cols.findIndex(({ dbname }) => dbname === key);
  return list.split('][').flatMap((entry) => {
    const [label = '', condition = ''] = entry.replace(/^\[|\]$/g, '').split(',');
    if (!applies(condition, card)) return [];
    return {
      text: t(label),
      commitText: label,
      url: 'callback',
      callback: 'sys.listview.handlebtnclick',
      itemId: card.sourceData.row[itemIdIndex],
      itemIdIndex,
    };
  });
}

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

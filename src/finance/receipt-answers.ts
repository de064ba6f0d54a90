/** How the forms of a customer's payment tell the server of changes, and what its scripts may change on their cards. */
import { showCell } from '@/document/field-cards';
import { eventName } from '@/document/field-callback';
import { tellOfCell } from '@/document/cell-callback';
import { showValue } from '@/document/line-formulas';
import { amountPlaces, fixedDecimals, leadingNumber } from '@/document/numbers';
import { callbackOf, fieldEvent, tellServer } from '@/document/questions';
import { updateAmountCell } from '@/editor/cell-updates';
import { form } from '@/editor/editor-script';
import { rowTexts } from '@/editor/row-texts';
import { isHidden } from '@/fields/field-control';
import { runScript } from '@/frame/reply-steps';
import { takeBackKey } from '@/shell/back-key';
import { t } from '@/shell/language';
import { leavePage } from '@/shell/leaving';
import type { CallbackRecord, Field, PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';

declare global {
  interface FormHooks {
    /** The position of the card of which the server was told last. Its scripts show and hide fields there. */
    changeIndex?: number;
  }
}

/** What the server says of single rows: texts below their fields, and new cells. */
export const rowCommands = () => ({ ...rowTexts(), 'ListView.SVR_UpdateCellsValue': updateAmountCell });

/** A script names rows by their places, so it holds for the lines as they were posted. */
function whatIsNew(answer: PageDocument): CallbackRecord | undefined {
  const callback = callbackOf(answer);
  if (!callback?.scripttext?.includes('ListView.SVR_')) return callback;
  const groups = callback.newbill?.groups ?? [];
  const lines = { fields: [{ dbname: form().details.field.dbname }] };
  return { ...callback, newbill: { groups: [...groups, lines] } };
}

/** Tells the server of a change. The script of the answer runs first; then the form takes what is new. */
export function tellOfField(field: Field): void {
  const event = eventName(field);
  if (!event) return;
  void tellServer({ ...fieldEvent(event), news: whatIsNew }, (answer) => {
    const callback = callbackOf(answer);
    runScript(callback?.scripttext);
    if (callback?.newbill?.groups) window.dealPageData(callback);
  });
}

/** Runs the script of an answer about a card: what it shows and hides is meant for that one. */
function runFor(position: number, script?: string): void {
  window.changeIndex = position;
  runScript(script);
}

/** Tells the server of a choice on a card. */
export function tellOfChoice(field: Field, position: number): void {
  if (!eventName(field)) return;
  window.changeIndex = position;
  tellOfCell(field, position, {
    isPlain: true,
    isUnnamed: true,
    take: ({ scripttext }, at) => runFor(at, scripttext),
  });
}

/** Tells the server of what was entered on a card; the answer brings new cells of the same row. */
export function tellOfEntry(field: Field, position: number): void {
  window.changeIndex = position;
  tellOfCell(field, position, {
    take({ newdatas, scripttext }, at, list) {
      window.updateMxCallData(newdatas, scripttext, at, list);
      runFor(at, scripttext);
    },
  });
}

/** What an account keeps of a payment, as both forms call it. */
const charges = ['ServerMoney', 'SMoney'];

/** A charge that can't be seen isn't taken off the payment. */
export function dropHiddenCharge(cell: Field): void {
  if (isHidden(cell) && charges.includes(cell.dbname ?? '') && leadingNumber(cell.value))
    showValue(cell, fixedDecimals(0, amountPlaces(cell)));
}

/** Shows the fields of a column on the card that the server was told of last, or hides them. Gives those that it has changed. */
export function showOnCard(column: string, shown: unknown): Field[] {
  const isShown = String(shown) === 'true';
  if (!isShown && String(shown) !== 'false') return [];
  const { details = [] } = form().detailList[window.changeIndex ?? -1] ?? {};
  const cells = details.filter(({ dbname }) => dbname === column);
  for (const cell of cells) dropHiddenCharge(showCell(cell, isShown));
  return cells;
}

/** Asks whoever goes back, also with the phone's own key, before the payment is left as it is. */
export function guardBack(close: () => void = () => currentWindow()?.close()): () => void {
  const ask = async () => {
    const answer = await ui.confirm(t('收款未保存，确定离开吗？'), {
      title: t('温馨提示'),
      btns: [t('取消'), { text: t('确认'), className: 'msg-confirm-btn' }],
    });
    if (answer !== 'cancel') await leavePage(close);
  };
  takeBackKey({ isOpen: () => true, leave: ask });
  return () => void ask();
}

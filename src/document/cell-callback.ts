/** Asks the server what a choice on a detail card changes in the same row, and writes the answer into the row. */
import { postWithoutAsking, withConsent } from '@/shell/consent';
import { inOrder } from '@/shell/latest';
import { stored } from '@/shell/native';
import type { CallbackRecord, Field, PageDocument } from '@/shell/page-document';
import { isQuestion } from '@/shell/questions';
import { windowDocument } from '@/shell/surface';
import { type DetailList, listOfField, shownList } from './detail-list';
import { eventName } from './field-callback';
import { completeChange } from './form-changes';
import { showValue } from './line-formulas';
import { isEmpty } from './values';

type NewValues = CallbackRecord['newdatas'];

declare global {
  interface FormHooks {
    /** Asks about a cell that was changed on the card at a position. */
    mxFeildChangeCallback(cell: Field, position: number): void;
    /** Writes new values into the card at a position and into its row. */
    updateMxCallData(
      values: NewValues,
      script: string | undefined,
      position: number,
      list?: DetailList,
    ): void;
  }
}

/** How a form tells the server of a changed cell, and what it takes of the answer. */
export interface CellEvent {
  /** Columns and row go as standard JSON, and the row as it is. */
  isPlain?: boolean;
  /** The place of the column says enough. */
  isUnnamed?: boolean;
  /** The first fields of the form go along. */
  hasForm?: boolean;
  take(callback: CallbackRecord, position: number, list: DetailList, answer: PageDocument): void;
}

/** The answer brings new cells of the same row. */
export const cellsOfRow: CellEvent = {
  hasForm: true,
  take: ({ newdatas }, at, list, { scripttext }) => window.updateMxCallData(newdatas, scripttext, at, list),
};

const ask = inOrder();

export function mxFeildChangeCallback(cell: Field, position: number): void {
  tellOfCell(cell, position, cellsOfRow);
}

export function tellOfCell(cell: Field, position: number, event: CellEvent): void {
  const list = listOfField(window.newApp ?? {}, cell, position);
  const key = list.keyAt(position);
  if (key) void completeChange(`${key} ${cell.dbname}`, () => askAbout(list, key, cell, event));
}

const send = (envelope: string | object) =>
  postWithoutAsking<PageDocument | string | undefined>(windowDocument()?.url ?? '', envelope, {
    unguarded: true,
  });

/** Asks with the row as it is now; it may have gone. Who refuses what the server asks back leaves the card as it is. */
async function askAbout(
  details: DetailList,
  key: string,
  cell: Field,
  event: CellEvent,
): Promise<void | 'asked back'> {
  const { field, list } = details;
  const place = details.place(key);
  if (!list || place < 0) return undefined;
  const { isPlain, isUnnamed, hasForm } = event;
  const write = isPlain ? JSON.stringify : app.GetJSON;
  const rowNow = () => {
    details.writeCards();
    const at = details.place(key);
    return write(isPlain ? details.rows[at] : Bill.lvwGetBackRowData(details.list!, at));
  };
  const row = rowNow();

  const datas: [string, unknown][] = [
    ['__sys_msgid', ''],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', eventName(cell) ?? ''],
    ['__lvwid', field.dbname],
    ['__rowindex', String(place)],
    ['__cellindex', list.headers.map(({ dbname }) => dbname).lastIndexOf(cell.dbname)],
    ...(isUnnamed ? [] : [['__coldbname', cell.dbname] as [string, unknown]]),
    ['__lvwheaders', write(list.headers)],
    ['__currrowdata', row],
  ];
  for (const { dbname, value, text } of (hasForm && window.newApp?.bill?.groups?.[0]?.fields) || []) {
    datas.push([dbname ?? '', isEmpty(value) ? (text ?? '') : String(value)]);
  }
  const request = { session: stored('session'), datas: datas.map(([id, val]) => ({ id, val })) };
  let outcome: void | 'asked back' = undefined;
  const take = async (answer: PageDocument | string | undefined, isOvertaken: boolean): Promise<void> => {
    const callback = typeof answer === 'object' ? answer.body?.callback : undefined;
    const position = details.position(key);
    const says = isQuestion(answer) || callback?.newdatas?.length || callback?.scripttext;
    if (!says || position < 0) return;
    // What follows from a quantity that the user has changed since would be wrong, and scripts name rows by their places.
    const isSame = rowNow() === row && (!callback?.scripttext || details.place(key) === place);
    if (!isSame) {
      if (!isOvertaken) outcome = await askAbout(details, key, cell, event);
    } else if (isQuestion(answer)) {
      const agreed = await withConsent(answer, JSON.stringify(request));
      if (agreed) await take(await send(agreed), isOvertaken);
      else outcome = 'asked back';
    } else event.take(callback!, position, details, answer as PageDocument);
  };
  await ask(send(request), take, `${key} ${cell.dbname}`);
  return outcome;
}

export function updateMxCallData(
  values: NewValues,
  _script: string | undefined,
  position: number,
  list = shownList(window.newApp ?? {}),
): void {
  const card = list.cards[position];
  if (!card) return;
  for (const { celldbname, newvalue } of values ?? []) {
    const name = celldbname?.toLowerCase() ?? '';
    for (const cells of [card.details, card.infos.pInfos]) {
      const cell = cells.find(({ dbname }) => dbname?.toLowerCase() === name);
      if (!cell) continue;
      showValue(cell, newvalue);
      list.set(card, cell.dbname!, newvalue);
    }
  }
}

/** Asks the server what a choice on a detail card changes in the same row, and writes the answer into the row. */
import { inOrder } from '@/shell/latest';
import { stored } from '@/shell/native';
import type { CallbackRecord, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { type DetailList, listOfField, shownList } from './detail-list';
import { eventName } from './field-callback';
import { completeChange } from './form-changes';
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

const ask = inOrder();

export function mxFeildChangeCallback(cell: Field, position: number): void {
  const list = listOfField(window.newApp ?? {}, cell, position);
  const key = list.keyAt(position);
  if (key) void completeChange(`${key} ${cell.dbname}`, () => askAbout(list, key, cell));
}

/** Asks with the row as it is now; it may have gone. */
async function askAbout(details: DetailList, key: string, cell: Field): Promise<void> {
  const { field, list } = details;
  const place = details.place(key);
  if (!list || place < 0) return;
  const rowNow = () => {
    details.writeCards();
    return app.GetJSON(Bill.lvwGetBackRowData(details.list!, details.place(key)));
  };
  const row = rowNow();

  const datas: [string, unknown][] = [
    ['__sys_msgid', ''],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', eventName(cell) ?? ''],
    ['__lvwid', field.dbname],
    ['__rowindex', String(place)],
    ['__cellindex', list.headers.map(({ dbname }) => dbname).lastIndexOf(cell.dbname)],
    ['__coldbname', cell.dbname],
    ['__lvwheaders', app.GetJSON(list.headers)],
    ['__currrowdata', row],
  ];
  for (const { dbname, value, text } of window.newApp?.bill?.groups?.[0]?.fields ?? []) {
    datas.push([dbname ?? '', isEmpty(value) ? (text ?? '') : String(value)]);
  }
  const request = { session: stored('session'), datas: datas.map(([id, val]) => ({ id, val })) };
  const take = (answer: PageDocument | undefined, isOvertaken: boolean) => {
    const { newdatas, scripttext } = answer?.body?.callback ?? {};
    const position = details.position(key);
    if (!newdatas?.length || position < 0) return undefined;
    // What follows from a quantity that the user has changed since would be wrong.
    if (rowNow() !== row) return isOvertaken ? undefined : askAbout(details, key, cell);
    return window.updateMxCallData(newdatas, scripttext, position, details);
  };
  await ask(post(windowDocument()?.url ?? '', request), take, `${key} ${cell.dbname}`);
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
    for (const cells of [card.details, card.infos.pInfos]) {
      const cell = cells.find(({ dbname }) => dbname?.toLowerCase() === celldbname.toLowerCase());
      if (!cell) continue;
      cell.value = cell.text = newvalue;
      list.set(card, cell.dbname!, newvalue);
    }
  }
}

/** Asks the server what a choice on a detail card changes in the same row, and writes the answer into the row. */
import { latest } from '@/shell/latest';
import { stored } from '@/shell/native';
import type { CallbackRecord, Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { windowDocument } from '@/shell/surface';
import { DetailRows } from './detail-rows';
import { eventName } from './field-callback';
import { completeChange } from './form-changes';
import { isEmpty } from './values';

type NewValues = CallbackRecord['newdatas'];

declare global {
  interface Window {
    /** Asks about a cell that was changed on the card at a position. */
    mxFeildChangeCallback(cell: Field, position: number): void;
    /** Writes new values into the card at a position and into its row. */
    updateMxCallData(values: NewValues, script: string | undefined, position: number): void;
  }
}

const ask = latest();

export function mxFeildChangeCallback(cell: Field, position: number): void {
  const page = window.newApp;
  const key = page && new DetailRows(page).keyAt(position);
  if (key) void completeChange(`${key} ${cell.dbname}`, () => askAbout(page, key, cell));
}

/** Asks with the row as it is now; it may have gone. */
async function askAbout(page: PageRoot, key: string, cell: Field): Promise<void> {
  const rows = new DetailRows(page);
  const { field, list } = rows;
  const place = rows.place(key);
  if (!list || place < 0) return;
  rows.writeCards();

  const datas: [string, unknown][] = [
    ['__sys_msgid', ''],
    ['__msgid', 'sys.listview.cellcallback'],
    ['__callname', eventName(cell)],
    ['__lvwid', field?.dbname],
    ['__rowindex', String(place)],
    ['__cellindex', list.headers.map(({ dbname }) => dbname).lastIndexOf(cell.dbname)],
    ['__coldbname', cell.dbname],
    ['__lvwheaders', app.GetJSON(list.headers)],
    ['__currrowdata', app.GetJSON(Bill.lvwGetBackRowData(list, place))],
  ];
  for (const { dbname, value, text } of page.bill?.groups?.[0]?.fields ?? []) {
    datas.push([dbname ?? '', isEmpty(value) ? (text ?? '') : String(value)]);
  }
  const request = { session: stored('session'), datas: datas.map(([id, val]) => ({ id, val })) };
  const take = (answer: PageDocument | undefined) => {
    const { newdatas, scripttext } = answer?.body?.callback ?? {};
    const position = new DetailRows(page).position(key);
    if (newdatas?.length && position >= 0) window.updateMxCallData(newdatas, scripttext, position);
  };
  await ask(post(windowDocument()?.url ?? '', request), take, `${key} ${cell.dbname}`);
}

export function updateMxCallData(values: NewValues, _script: string | undefined, position: number): void {
  const page = window.newApp;
  const card = page?.detailList?.[position];
  if (!page || !card) return;
  const rows = new DetailRows(page);
  for (const { celldbname, newvalue } of values ?? []) {
    for (const cells of [card.details, card.infos.pInfos]) {
      const cell = cells.find(({ dbname }) => dbname?.toLowerCase() === celldbname.toLowerCase());
      if (!cell) continue;
      cell.value = cell.text = newvalue;
      rows.set(card, cell.dbname!, newvalue);
    }
  }
}

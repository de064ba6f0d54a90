/** Lines that join the package. The server makes them: of a scanned code, or of what was chosen from the list. */
import { DetailList } from '@/document/detail-list';
import { findDetailList } from '@/document/detail-rows';
import { form } from '@/editor/editor-script';
import { appendRows, bringRows } from '@/editor/row-adding';
import { runScript } from '@/frame/reply-steps';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { postRows } from './line-posts';
import { purpose } from './settings';

type Line = Record<string, Cell>;

/** Whether the script of an answer brings lines. */
export const addsLines = (script = '') => /ScanfResultAddList|Bill\.ListViewAddRows/.test(script);

/** Over the camera, the lines are those that the document of the station held: the next code goes with the new one. */
function linesNow(): DetailList {
  if (window.newApp) return form().details;
  const { bill } = windowDocument()?.body ?? {};
  return new DetailList({ bill }, findDetailList(bill?.groups, 'shown'));
}

export const hasLines = (): boolean => linesNow().rows.length > 0;

/** Takes lines whose cells have the names of their columns in lower case. */
export function addLines(_status: string, _list: string, lines: (Line | null)[] | null): void {
  const details = linesNow();
  const names = (details.list?.headers ?? []).map(({ dbname = '' }) => dbname.toLowerCase());
  const given = (lines ?? []).filter((line) => line && Object.keys(line).length);
  const rows = given.map((line) => names.map((name) => line![name] ?? ''));
  if (window.newApp) appendRows(form(), rows);
  else details.append(rows);
}

/** Has the server make lines of the chosen rows, or say why it doesn't. */
export async function takeChosenGoods(chosen: Line[], isFull: () => boolean): Promise<void> {
  const { list } = form().details;
  if (!list) return;
  const rows = chosen.map((line) =>
    list.headers.map(({ dbname = '' }) => {
      const cell = line[dbname] ?? '';
      return dbname === 'Num1' && Number(cell || 0) === 0 ? 1 : cell;
    }),
  );
  await bringRows(async () => {
    if (isFull()) return;
    const asked = purpose();
    const script = await postRows('ScanfChildrenRefresh', rows, '0', 6);
    const isStray = addsLines(script) && (purpose() !== asked || !script.includes('__js_v_vr1'));
    if (!isStray) runScript(script);
  });
}

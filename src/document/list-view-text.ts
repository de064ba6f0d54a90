/**
 * The text in which a list view is posted: the names of its posted columns, then its rows. Nothing in it can be
 * escaped, so what separates cells and rows is a blank inside a cell.
 */
import { toRaw } from 'vue';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';
import { postedText } from './cells';
import { isSet } from './values';

const BETWEEN_CELLS = '\u0001\u0003';
const BETWEEN_ROWS = '\u0002\u0004';

/** The column that holds the ticks of a list whose rows can be chosen. */
const TICKS = '@allselectcol';

/** A cell that can't be read would post an empty value in its place, so it stops the post. */
export class UnreadableCell extends Error {}

/** Writes the list view, or only some of its rows. Where only ticked rows are posted, the others are left out. */
export function listViewText(list: ListView, rows: readonly Cell[][] = list.rows): string {
  const { ui } = toRaw(list);
  const headers = toRaw(list.headers) ?? [];
  const posted = headers.flatMap((header, place) => (isSet(header.cansave) ? [place] : []));
  const ticks = Math.max(0, headers.map((header) => header.dbname).lastIndexOf(TICKS));
  const onlyTicked = isSet(ui?.mobileonlysavechecked);

  const lines = [posted.map((place) => headers[place]!.dbname).join(BETWEEN_CELLS)];
  for (const reactiveRow of toRaw(rows) ?? []) {
    const row = toRaw(reactiveRow);
    if (!row || (onlyTicked && String(row[ticks]) !== '1')) continue;
    lines.push(posted.map((place) => textOf(row[place], headers[place]!)).join(BETWEEN_CELLS));
  }
  return lines.join(BETWEEN_ROWS);
}

function textOf(cell: Cell, header: ColumnHeader): string {
  try {
    return postedText(cell).split(BETWEEN_CELLS).join(' ').split(BETWEEN_ROWS).join(' ');
  } catch {
    const column = header.title || header.caption || header.dbname;
    throw new UnreadableCell(`${column} ${window.loadInternationalWord('数据无法读取')}`);
  }
}

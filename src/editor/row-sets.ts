/** Rows that a server script adds to the detail list. */
import type { RowSet } from '@/document/default-hooks';
import { DetailLine } from '@/document/detail-rows';
import type { Cell } from '@/shell/page-document';
import { addCards } from './detail-cards';
import { form } from './editor-script';

/** A form takes the rows of its own scripts at once. As a message, they would reach other forms, too. */
export const rowSetCommand = (take: (set: RowSet | null) => void = takeRowSet) => ({
  'Bill.ListViewAddRows': (_list: unknown, set: RowSet | null) => take(set),
});

/** Their cells go by the names of the columns. `complete` may add to a row what the set doesn't say. */
export function takeRowSet(set: RowSet | null, complete?: (line: DetailLine, cells: Cell[]) => void): void {
  const columns = form().details.list?.headers;
  if (!columns || !set?.rows) return;
  const { headers, rows } = set;
  const places = new Map(headers.map(({ name }, place) => [name, place]));
  const added = rows.filter(Boolean).map((cells) => {
    const row = columns.map(({ dbname = '' }): Cell => {
      const place = places.get(dbname);
      return place === undefined ? null : (cells[place] as Cell);
    });
    complete?.(new DetailLine(columns, row), cells as Cell[]);
    return row;
  });
  addCards(form(), form().details, added);
}

/** The row behind the detail card on which a field stands. */
import { cellContent, isEncoded } from '@/document/cells';
import { DetailRows } from '@/document/detail-rows';
import type { Cell, Field } from '@/shell/page-document';

declare global {
  interface PageRoot {
    /** On stock-out pages, the field that holds the rows of the scan list. */
    lvwScanData?: Field | null;
  }
}

/** The list whose cards the page shows: on stock-out pages, that of the tab. */
export function shownRows(page: PageRoot = window.newApp ?? {}): DetailRows {
  if (!Number(page.groupIndex)) return new DetailRows(page);
  return new DetailRows({
    bill: page.bill,
    detailList: page.detailScanList,
    get lvwData() {
      return page.lvwScanData;
    },
    set lvwData(field) {
      page.lvwScanData = field;
    },
  });
}

/** Changes the cell behind a field of the card at a position. */
function changeCell(
  { index: column }: Field,
  position: number | undefined,
  change: (old: Cell) => Cell,
): void {
  if (column === undefined || position === undefined) return;
  const rows = shownRows();
  const row = rows.keyAt(position);
  if (row) rows.set(row, column, change(rows.rows[rows.place(row)]![column]));
}

export const writeCell = (field: Field, position: number | undefined, value: Cell) =>
  changeCell(field, position, () => value);

/**
 * Writes what was chosen in a field. The cell keeps what else it carries, such as the options of its row; and it
 * gets the text, unless that is the name of one of the column's options.
 */
export function writeChoice(field: Field, position: number | undefined): void {
  const { value, text, source: column } = field;
  changeCell(field, position, (old) => {
    if (isEncoded(value) || (column?.options && !isEncoded(old))) return value;
    const { links, source, files } = cellContent(old);
    const link = links?.[0] && { ...links[0], title: text };
    return `__json:${JSON.stringify({ fieldvalue: value, text, links: link && [link], source, files })}`;
  });
}

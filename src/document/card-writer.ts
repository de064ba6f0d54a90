/** The values that the user edited on detail cards, on their way into the rows that are posted. */
import type { Cell, ListView } from '@/shell/page-document';
import { postsAs, withChoice } from './cells';
import type { CardField } from './detail-rows';
import { isEmpty } from './values';

declare global {
  interface PageRoot {
    /** Serial numbers that were taken off a card leave its row, too. */
    clearsSerials?: boolean;
    /** Quantities are posted as the cards show them, also where none has come. */
    postsQuantities?: boolean;
  }
}

/** The serial numbers of a stocktaking row, as the server reads them. */
export const serialNumberSet = (value: unknown) =>
  JSON.stringify({
    CreateType: '2',
    IDs: null,
    SerialNumbers: value === undefined || value === null ? undefined : String(value),
    RuleID: null,
    Num: isEmpty(value) ? 0 : String(value).split(',').length,
    IsInherit: false,
    InheritBillType: 'undefined',
    InheritlistType: '0',
    InheritBillIDs: '0',
    InheritListIDs: '0',
  });

/** Writes card fields into the cells of a row. */
export function cardWriter(page: PageRoot, { headers = [], showmaps }: ListView) {
  const title = page.topbar?.topbarTitle ?? '';
  const isStocktaking = window.loadChineseWord(title).includes('盘点');
  const postsSerials = (value: unknown) => title && (page.clearsSerials || !isEmpty(value));
  const columns = new Map<string | undefined, { places: number[]; isSerial: boolean }>();
  for (const place of showmaps ?? []) {
    const { dbname, index = place } = headers[place] ?? {};
    if (!dbname) continue;
    const column = columns.get(dbname) ?? { places: [], isSerial: dbname.includes('xlh') };
    columns.set(dbname, column);
    column.places.push(index);
  }

  return (fields: readonly CardField[], row: Cell[]) => {
    for (const { dbname, value, outdated } of fields) {
      const column = columns.get(dbname);
      const isSame = outdated === value || Number(outdated) === Number(value);
      if (outdated !== undefined && isSame) continue;
      if (!column || (column.isSerial && !isStocktaking && !postsSerials(value))) continue;
      const cell = column.isSerial && isStocktaking ? serialNumberSet(value) : value;
      for (const place of column.places) {
        // A cell may carry more than its value, such as options. It stays as long as it posts what the card holds.
        if (row[place] !== cell && !postsAs(row[place], cell))
          row[place] = withChoice(row[place], cell as Cell);
      }
    }
  };
}

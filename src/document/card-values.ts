/** The values that the user edited on detail cards, on their way into the rows that are posted. */
import { toRaw } from 'vue';
import type { Cell, ListView } from '@/shell/page-document';
import { postsAs } from './cells';
import { type DetailList, listsOf, ownerOf } from './detail-list';
import { type CardField, type DetailCard } from './detail-rows';
import { listViewText } from './list-view-text';
import { isEmpty } from './values';

declare global {
  interface PageRoot {
    /** The cards can be ticked. */
    isEditModel?: boolean;
    /** While cards can be ticked, only the ticked ones of the first list are posted. */
    isNeedEditList?: boolean;
    /** The kind of bill, such as "kuinbill". */
    fromtype?: string;
  }
}

/** While lines are chosen for a command, only those go with it. */
const postsOnlyTicked = (page: PageRoot, owner: DetailList) =>
  page.isEditModel &&
  page.isNeedEditList &&
  page.fromtype !== 'kuoutbill' &&
  owner.cards === listsOf(page)[0]!.cards;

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
function cardWriter(page: PageRoot, { headers = [], showmaps }: ListView) {
  const title = page.topbar?.topbarTitle ?? '';
  const isStocktaking = window.loadChineseWord(title).includes('盘点');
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
      if (outdated !== undefined && Number(outdated) === Number(value)) continue;
      if (!column || (column.isSerial && !isStocktaking && (!title || isEmpty(value)))) continue;
      const cell = column.isSerial && isStocktaking ? serialNumberSet(value) : value;
      for (const place of column.places) {
        // A cell may carry more than its value: it stays as long as it posts what the card holds.
        if (row[place] !== cell && !postsAs(row[place], cell)) row[place] = cell;
      }
    }
  };
}

const shownFields = ({ infos: { pName, pInfos = [], pNum } }: DetailCard): CardField[] =>
  [pName, ...pInfos, pNum].filter(Boolean);

/**
 * The text in which a page posts one of its list views. Cards first write their values into the rows that they
 * show; rows without a card are posted as they stand. Nothing is posted when only ticked cards would be and
 * none is ticked.
 */
export function listTextToPost(reactivePage: PageRoot, reactiveList: ListView): string | undefined {
  // The view has no need to follow the cells that are read and written here, and lists are long.
  const page = toRaw(reactivePage);
  const list = toRaw(reactiveList);
  const rows = toRaw(list.rows ?? []);
  const owner = ownerOf(page, list);
  if (!owner) return listViewText(list, rows);
  const places = owner.places(rows);
  const write = cardWriter(page, list);
  places.forEach((place, card) => write(card.details, rows[place]!));
  if (!postsOnlyTicked(page, owner)) return listViewText(list, rows);

  const ticked = owner.rawCards().filter((card) => card.isChecked);
  if (!ticked.length) return undefined;
  const posted = ticked.filter((card) => places.has(card));
  return listViewText(
    list,
    posted.map((card) => {
      const row = rows[places.get(card)!]!;
      if (card.details.length) return row;
      // A card without anything to edit posts what it shows.
      const shown = [...row];
      write(shownFields(card), shown);
      return shown;
    }),
  );
}

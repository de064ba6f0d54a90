/** Which of its lines a page posts, with what was entered on their cards. `list-view-text.ts` writes the text. */
import { toRaw } from 'vue';
import type { ListView } from '@/shell/page-document';
import { cardWriter } from './card-writer';
import { type DetailList, listsOf, ownerOf } from './detail-list';
import { type CardField, type DetailCard } from './detail-rows';
import { listViewText } from './list-view-text';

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
  const places = owner.writeInto(list);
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
      cardWriter(page, list)(shownFields(card), shown);
      return shown;
    }),
  );
}

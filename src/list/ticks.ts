/** Cards that are ticked, to be chosen or reviewed together. */
import { toRaw } from 'vue';
import { allCards, type ListCard } from '@/cards/card';
import type { ListPage } from './list-page';

/** Ticks a card, or takes its tick away. */
export function toggleCard(page: ListPage, card: ListCard): void {
  card.checked = !card.checked;
  page.selectNum += card.checked ? 1 : -1;
  if (card.isLevel) page.updateListChecked(card);
}

/** Children follow their parent; a parent is ticked when all its children are. */
export function followTick({ list }: ListPage, card: ListCard): void {
  const { childs = [], checked } = card;
  for (const child of childs) child.checked = checked;
  if (!childs.length) followChildren(list.filter((parent) => isChild(parent, card)));
}

const isChild = ({ childs = [] }: ListCard, card: ListCard) =>
  childs.some((child) => toRaw(child) === toRaw(card));

function followChildren(parents: readonly ListCard[]): void {
  for (const parent of parents) {
    if (parent.childs?.length) parent.checked = parent.childs.every(({ checked }) => checked);
  }
}

export function toggleAll(page: ListPage): void {
  if (!page.isListShown) return;
  const { list, selectNum } = page;
  const isWanted = selectNum !== list.length;
  for (const card of list) card.checked = isWanted;
  page.selectNum = isWanted ? list.length : 0;
}

const rowOf = ({ sourceData }: ListCard) => toRaw(sourceData?.row);

/** The rows whose cards are ticked: they stay so when the cards are made anew. */
export const tickedRows = ({ list }: ListPage): Set<unknown> =>
  new Set(
    allCards(list)
      .filter(({ checked }) => checked)
      .map(rowOf),
  );

export function tickRows(page: ListPage, rows: Set<unknown>): void {
  for (const card of allCards(page.list)) if (rows.has(rowOf(card))) card.checked = true;
  followChildren(page.list);
  page.selectNum = page.list.filter(({ checked }) => checked).length;
}

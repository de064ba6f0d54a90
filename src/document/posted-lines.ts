/**
 * Where the lines of a form stood when a command posted them. Its answer names them by these places, though the user may
 * have deleted some since.
 */
import { toRaw } from 'vue';
import { type DetailList, listsOf } from './detail-list';
import type { DetailCard } from './detail-rows';

let posted = new Map<DetailList, DetailCard[]>();

/** Notes the lines until the answer has been dealt with. */
export async function withLinesAsPosted(work: () => Promise<void>): Promise<void> {
  const lists = listsOf(window.newApp ?? {});
  const noted = (posted = new Map(lists.map((list) => [toRaw(list), list.rawCards()])));
  try {
    await work();
  } finally {
    if (posted === noted) posted = new Map();
  }
}

/** The position of the card that an answer means by a place; -1 when it has gone. */
export function positionNamed(list: DetailList, place: number): number {
  const card = posted.get(toRaw(list))?.[place];
  if (!card) return place in list.cards ? place : -1;
  const current = list.current(card);
  return current ? list.rawCards().indexOf(current) : -1;
}

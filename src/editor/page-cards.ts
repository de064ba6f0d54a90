import { toRaw } from 'vue';
import type { DetailCard } from '@/document/detail-rows';
import type { EditorPage } from './editor-page';

/** The cards of the page, free of the view's tracking: for work on all of them. */
export const rawCards = ({ detailList }: EditorPage): DetailCard[] =>
  toRaw(detailList).map((card) => toRaw(card));

/** A card as it is now: when the list was made anew since, the one that shows the same row. */
export function liveCard(page: EditorPage, card: DetailCard | undefined): DetailCard | undefined {
  if (!card) return undefined;
  const cards = rawCards(page);
  return (
    cards.find((one) => one === toRaw(card)) ?? cards.find(({ timeStamp }) => timeStamp === card.timeStamp)
  );
}

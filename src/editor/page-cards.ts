import { toRaw } from 'vue';
import type { DetailCard } from '@/document/detail-rows';
import type { EditorPage } from './editor-page';

/** The cards of the page, free of the view's tracking: for work on all of them. */
export const rawCards = ({ detailList }: EditorPage): DetailCard[] =>
  toRaw(detailList).map((card) => toRaw(card));

/** A card as it is now: when the list was made anew since, the one that shows the same row. */
export function liveCard(page: EditorPage, card: DetailCard | undefined): DetailCard | undefined {
  const cards = rawCards(page);
  const meant = toRaw(card);
  return cards.find((one) => one === meant) ?? cards.find(({ timeStamp }) => timeStamp === meant?.timeStamp);
}

/** A card before anything is on it, and the parts that a parent row has below its card. */
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';

/** The arrow on a parent row whose parts are shown, and hidden. */
const arrows = { down: '../assets/img/icon-downarrow.png', up: '../assets/img/icon-uparrow.png' };

/** A card with nothing on it yet. */
export function createCard(rowKey: string, index: number, timeStamp: DetailCard['timeStamp']): DetailCard {
  return {
    rowKey,
    infos: { pName: {}, pInfos: [], pNum: {}, pImg: {} },
    details: [],
    index,
    isShow: true,
    srcImg: arrows.down,
    timeStamp,
    isParentNode: false,
  };
}

/** A parent row and its parts: those that were added with it, up to the next parent. */
export function familyOf(list: DetailList, meant: DetailCard | undefined): DetailCard[] {
  const parent = list.current(meant);
  if (!parent) return [];
  const cards = list.rawCards();
  const place = cards.indexOf(parent);
  const isOther = (card: DetailCard) => card.isParentNode || card.index !== parent.index;
  const end = cards.findIndex((card, at) => at > place && isOther(card));
  return list.cards.slice(place, end < 0 ? undefined : end);
}

/** Shows the parts of a parent row, or hides them. */
export function toggleParts(list: DetailList, meant: DetailCard): void {
  const [parent, ...parts] = familyOf(list, meant);
  if (parent?.srcImg === arrows.down) parent.srcImg = arrows.up;
  else if (parent?.srcImg === arrows.up) parent.srcImg = arrows.down;
  for (const part of parts) part.isShow = !part.isShow;
}

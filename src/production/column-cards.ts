/** Lists whose columns stand on the cards in their own order, under their own titles. */
import type { CardRule } from '@/cards/card-rules';
import { cardsBy, type MakeCards } from '@/cards/list-script';

export function cardsByColumns(rules: readonly CardRule[]): MakeCards {
  const makeCards = cardsBy(rules);
  return (answer, page) => {
    if (!('headers' in answer) || !answer.rows) return undefined;
    const { headers, showmaps } = answer;
    const captions = (showmaps ?? []).map((_, colindex) => ({
      text: headers[colindex]?.title ?? '',
      colindex,
    }));
    return makeCards({ ...answer, vheaders: [captions] }, page);
  };
}

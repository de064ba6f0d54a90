/** Lists whose columns stand on the cards under their own titles, in the order in which the server shows them. */
import type { ListView } from '@/shell/page-document';
import type { CardRule } from './card-rules';
import { cardsBy, type MakeCards } from './list-script';

/** The same for lists that show their first columns, as many as the server names. */
export const firstColumns = ({ showmaps = [] }: ListView): number[] => [...showmaps.keys()];

export function cardsByColumns(
  rules: readonly CardRule[],
  shown = ({ showmaps = [] }: ListView) => showmaps,
): MakeCards {
  const makeCards = cardsBy(rules);
  return (answer, page) => {
    if (!('headers' in answer) || !answer.rows) return undefined;
    const captions = shown(answer).map((colindex) => ({
      text: answer.headers[colindex]?.title ?? '',
      colindex,
    }));
    return makeCards({ ...answer, vheaders: [captions] }, page);
  };
}

/** How far the goods of a row are packed, where they have to be. */
import type { StatusTag } from '@/cards/card';
import type { CardHost } from '@/cards/card-host';
import type { CellOf } from '@/cards/card-rules';
import { t } from '@/shell/language';

interface Packing {
  state: '待打包' | '部分打包' | '已打包';
  /** Not a number where the server doesn't say. */
  packed: number;
}

/** Nothing for goods that needn't be packed. */
export function packingOf(cell: CellOf): Packing | undefined {
  const columns = ['needpack', 'needpackcount', 'packedcount'].map(cell);
  if (columns.includes(undefined)) return undefined;
  const [isNeeded, needed = NaN, packed = NaN] = columns.map((value) => parseInt(String(value), 10));
  if (isNeeded !== 1 || !(needed > 0)) return undefined;
  if (packed >= needed) return { state: '已打包', packed };
  return { state: packed > 0 ? '部分打包' : '待打包', packed };
}

export const packingTag = ({ state }: Packing, page: CardHost): StatusTag => ({
  text: t(state),
  className: `list-status-${page.testStatus(t(state))}`,
});

/*
 * Recognises the groups whose first field holds a table in one of two layouts, and turns a field's
 * list view into a table for a card. A field of type `table` goes through `tableInCard`; any other
 * has its captions and cells picked out here.
 */
import type { CardTable } from '@/cards/card';
import { tableInCard, textOf } from '@/cards/row-cards';
import type { Field, Group } from '@/shell/page-document';
import { isListViewGroup } from './group-kinds';

/** Lists of the older interface whose captions stand over their columns. */
const topLayouts = ['bill.content.kc.kcinfo.showtop', 'bill.list.hidden.mxlist.showtop'];

export function isTopTable(group: Group): boolean {
  const { type, table } = group.fields[0]?.source ?? {};
  const { uitype = '' } = (table as { layout?: { uitype?: string } } | undefined)?.layout ?? {};
  return isListViewGroup(group) && type === 'table' && topLayouts.includes(uitype);
}

/** A list whose captions stand over its columns. */
export function topTable({ type, listview }: Field = {}): CardTable | undefined {
  if (!listview) return undefined;
  const { headers, vheaders } = listview;
  if (type === 'table') {
    const table = { ...listview, cols: headers.map(({ dbname }) => ({ id: dbname })) };
    return tableInCard({ source: { type, table } as object });
  }
  // The first row of `vheaders` rules the table: each caption's `colindex` picks its cell, so
  // without captions every row is empty.
  const captions = vheaders?.[0] ?? [];
  return {
    table: {},
    cap: captions.map(({ text }) => text ?? ''),
    field: [],
    type: [],
    rows: (listview.rows ?? []).map((row) => captions.map(({ colindex }) => textOf(row[colindex]))),
  };
}

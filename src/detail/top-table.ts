import type { CardTable } from '@/cards/card';
import { tableInCard, textOf } from '@/cards/row-cards';
import type { Field } from '@/shell/page-document';

/** A list whose captions stand over its columns. */
export function topTable({ type, listview }: Field = {}): CardTable | undefined {
  if (!listview) return undefined;
  const { headers, rows, vheaders } = listview;
  if (type === 'table') {
    const table = { ...listview, cols: headers.map(({ dbname }) => ({ id: dbname })) };
    return tableInCard({ source: { type, table } as object });
  }
  const captions = (vheaders?.[0] ?? []) as { text?: string; colindex: number }[];
  return {
    table: {},
    cap: captions.map(({ text }) => text || '&nbsp;'),
    field: [],
    type: [],
    rows: rows.map((row) => captions.map(({ colindex }) => textOf(row[colindex]))),
  };
}

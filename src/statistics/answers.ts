/** What the server answers about a statistic: a table, with what it means in its layout. */
import { isEmpty } from '@/document/values';
import { readNumber } from '@/document/numbers';
import { refuseAnswer } from '@/own-pages/service';
import type { DocumentHeader, SourceTable } from '@/shell/page-document';
import type { BarData } from './bar-charts';
import { bigNumberTransform } from './number-text';
import type { RankingEntry } from './ranking';

type Row = (string | number | null | undefined)[];

interface Layout {
  fields?: { id?: string; text?: string; caption?: string }[];
  /** "_none" where the bars of a chart lead nowhere. */
  action?: string;
  url?: string;
}

export interface StatisticAnswer {
  header?: DocumentHeader;
  body?: { source?: { table?: SourceTable & { layout?: Layout | null } } };
}

export interface StatisticTable {
  rows: Row[];
  page: SourceTable['page'];
  /** The places of the columns with an id. */
  places(id: string): number[];
  /** What figures are counted in; nothing when the answer doesn't say. */
  unit?: string;
  /** The period of the statistic, in words, and its name. */
  period: string;
  name: string;
  /** The server page that lists the records behind a figure. */
  url: string;
  leadsNowhere: boolean;
  /** What further columns hold, for charts that show several figures of a row. */
  parts: { title: string; column: string }[];
}

export function readTable(answer: StatisticAnswer): StatisticTable {
  const table = answer.body?.source?.table;
  if (!table) return refuseAnswer(answer);
  const { cols = [], rows, page, layout } = table;
  const { fields = [], action, url = '' } = layout ?? {};
  const [first, second, ...more] = fields;
  return {
    rows: (rows as Row[] | null | undefined) ?? [],
    page: page ?? { pagecount: 1, pageindex: 1, pagesize: rows?.length, recordcount: rows?.length ?? 0 },
    places: (id) => cols.flatMap((column, place) => (column.id === id ? [place] : [])),
    unit: first?.caption === 'unit' ? first.text : undefined,
    period: second?.text ?? '',
    name: second?.id ?? '',
    url,
    leadsNowhere: action === '_none',
    // A column is written "{@name}".
    parts: more.map(({ caption = '', text = '' }) => ({ title: caption, column: text.slice(2, -1) })),
  };
}

/** The amount in a cell; 0 where there is none. */
export const readAmount = (cell: Row[number]) => readNumber(cell) || 0;

export const cellText = (cell: Row[number]) => String(cell ?? '');

/** The columns of a chart. Their names may get a word behind them. */
export function readBars({ rows, url, leadsNowhere }: StatisticTable, behind = ''): BarData {
  return {
    xdata: rows.map(([name]) => cellText(name) + behind),
    ydata: rows.map(([, value]) => readAmount(value)),
    yID: rows.map(([, , tdate1, tdate2]) => ({ tdate1: cellText(tdate1), tdate2: cellText(tdate2) })),
    barUrl: leadsNowhere ? '' : url,
  };
}

/** A bar for each row. The server begins with the lowest. */
export function readCategories({ rows, places, url }: StatisticTable): BarData {
  const [amount = -1] = places('money1');
  const [day] = places('tdate1');
  const upwards = [...rows];
  upwards.reverse();
  return {
    xdata: upwards.map(([name]) => cellText(name)),
    ydata: upwards.map((row) => readAmount(row[amount])),
    yID:
      day === undefined
        ? []
        : upwards.map((row) => ({ tdate1: cellText(row[day]), tdate2: cellText(row[day + 1]) })),
    barUrl: url,
  };
}

/** An entry for each figure in a column. */
export const readEntries = (
  { rows, places }: StatisticTable,
  column: string,
  entry: (row: Row, figure: string | number) => RankingEntry,
): RankingEntry[] =>
  rows.flatMap((row) =>
    places(column).flatMap((place) => (isEmpty(row[place]) ? [] : [entry(row, row[place])])),
  );

/** An entry of a plain ranking: a name, and an amount with its unit. */
export const plainEntry = ([name]: Row, figure: string | number, unit: string): RankingEntry => ({
  name: cellText(name),
  value: bigNumberTransform(readAmount(figure)) + unit,
});

/** The same, with the period whose records are behind it. */
export const periodEntry = (row: Row, figure: string | number, unit: string): RankingEntry => ({
  ...plainEntry(row, figure, unit),
  tdate1: cellText(row[3]),
  tdate2: cellText(row[4]),
});

/** The orders in which a report can be sorted. */
import { t } from '@/shell/language';

export interface SortOption {
  name: string;
  /** What is posted for the ascending and for the descending order. */
  val: [ascending: string, descending: string | undefined];
  /** The order that is chosen: 0 ascending, 1 descending. */
  selVal: 0 | 1 | '';
}

/** The sort options of a report: each order under a label of its own. */
export interface SortSettings {
  id?: string;
  value?: string | number | null;
  sortoptions?: { n: string; v: string | number }[];
}

/** Columns with their captions, and the order at the start under a key that is no column. */
export type OrderFields = Record<string, string>;

const START = '__defaultsortkey';

export interface Sorting {
  sorts: SortOption[];
  /** The chosen order, as it is posted. */
  sortVal: string;
}

type Direction = 0 | 1;

/** How lists read the labels and the values of orders. */
export interface SortWords {
  /** Whether a label is that of a rising order. */
  rises(label: string): boolean;
  /** What is left of a label without its direction. */
  name(label: string): string;
  isSame(value: string | undefined, chosen: string): boolean;
}

const reportWords: SortWords = {
  rises: (label) => label.includes(t('(升)')) || label.includes('(rise)'),
  name: (label) => window.convertLangSort(label),
  isSame: (value, chosen) => value?.toLowerCase() === chosen.toLowerCase(),
};

/** Servers write the labels of some lists in Chinese, whatever the user's language. */
export const chineseWords: SortWords = {
  rises: (label) => label.includes('(升)'),
  name: (label) =>
    [/\((?:升|降)\)/, '按', '排序'].reduce<string>((name, part) => name.replace(part, ''), label),
  isSame: (value, chosen) => value === chosen,
};

const markOf = (
  [ascending, descending]: [string, string | undefined],
  chosen: string,
  isSame: SortWords['isSame'],
): SortOption['selVal'] => (isSame(ascending, chosen) ? 0 : isSame(descending, chosen) ? 1 : '');

/** Marks the option of an order, and no other one. */
export function markOrder(sorts: SortOption[], order: string): void {
  const markIn = ({ val }: SortOption) => markOf(val, order, reportWords.isSame);
  const chosen = sorts.findIndex((option) => markIn(option) !== '');
  sorts.forEach((option, place) => (option.selVal = place === chosen ? markIn(option) : ''));
}

/** The options, named as they first appear, and each with an ascending order at least. */
function collect(
  orders: [name: string, direction: Direction, value: string][],
  sortVal: string,
  { isSame }: SortWords,
): Sorting {
  const named = new Map<string, [string?, string?]>();
  for (const [name, direction, value] of orders) {
    const pair = named.get(name) ?? [];
    pair[direction] = value;
    named.set(name, pair);
  }
  const sorts = [...named].flatMap(([name, [ascending, descending]]): SortOption[] => {
    if (ascending === undefined) return [];
    const val: SortOption['val'] = [ascending, descending];
    return [{ name, val, selVal: markOf(val, sortVal, isSame) }];
  });
  return { sorts, sortVal };
}

function sortingOfOptions({ sortoptions = [], value }: SortSettings, words: SortWords): Sorting {
  return collect(
    sortoptions.map(({ n, v }) => [words.name(n), words.rises(n) ? 0 : 1, String(v)]),
    String(value ?? ''),
    words,
  );
}

function sortingOfColumns(fields: OrderFields, words: SortWords): Sorting {
  const orders = Object.keys(fields)
    .filter((column) => column !== START)
    .flatMap((column): [string, Direction, string][] => [
      [fields[column]!, 0, `+${column}`],
      [fields[column]!, 1, `-${column}`],
    ]);
  return collect(orders, fields[START] ?? '', words);
}

export const sortingOf = (
  data: SortSettings | OrderFields,
  kind: 'sorts' | 'orderfields',
  words = reportWords,
): Sorting =>
  kind === 'sorts'
    ? sortingOfOptions(data as SortSettings, words)
    : sortingOfColumns(data as OrderFields, words);

/** The same for lists with Chinese labels on which the order in force stays, unless the report names another one. */
export const sortingFrom = (
  order: string,
  data: SortSettings | OrderFields,
  kind: 'sorts' | 'orderfields',
): Sorting =>
  sortingOf(kind === 'sorts' ? { ...data, value: order } : { [START]: order, ...data }, kind, chineseWords);

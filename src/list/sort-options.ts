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

/** The options, named as they first appear, and each with an ascending order at least. */
function collect(orders: [name: string, direction: Direction, value: string][], sortVal: string): Sorting {
  const named = new Map<string, [string?, string?]>();
  for (const [name, direction, value] of orders) {
    const pair = named.get(name) ?? [];
    pair[direction] = value;
    named.set(name, pair);
  }
  const isChosen = (value?: string) => value?.toLowerCase() === sortVal.toLowerCase();
  const sorts = [...named].flatMap(([name, [ascending, descending]]): SortOption[] => {
    if (ascending === undefined) return [];
    const selVal = isChosen(ascending) ? 0 : isChosen(descending) ? 1 : '';
    return [{ name, val: [ascending, descending], selVal }];
  });
  return { sorts, sortVal };
}

const rises = (label: string) => label.includes(t('(升)')) || label.includes('(rise)');

function sortingOfOptions({ sortoptions = [], value }: SortSettings): Sorting {
  return collect(
    sortoptions.map(({ n, v }) => [window.convertLangSort(n), rises(n) ? 0 : 1, String(v)]),
    String(value ?? ''),
  );
}

function sortingOfColumns(fields: OrderFields): Sorting {
  const orders = Object.keys(fields)
    .filter((column) => column !== START)
    .flatMap((column): [string, Direction, string][] => [
      [fields[column]!, 0, `+${column}`],
      [fields[column]!, 1, `-${column}`],
    ]);
  return collect(orders, fields[START] ?? '');
}

export const sortingOf = (data: SortSettings | OrderFields, kind: 'sorts' | 'orderfields'): Sorting =>
  kind === 'sorts' ? sortingOfOptions(data as SortSettings) : sortingOfColumns(data as OrderFields);

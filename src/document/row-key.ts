/**
 * Rows of a list view are plain lists of cells. Each gets a key, so that the card that shows a row finds it
 * again after rows were added, removed, re-ordered or copied.
 */
import { toRaw } from 'vue';

const ROW_KEY = Symbol('row key');

type Keyed = unknown[] & { [ROW_KEY]?: string };

let count = 0;

const newKey = () => `row${++count}`;

/** The key of a row; a row that has none gets one. */
export function rowKey(row: readonly unknown[]): string {
  return ((toRaw(row) as Keyed)[ROW_KEY] ??= newKey());
}

/** Gives a row the key that its card knows. */
export const setRowKey = (row: readonly unknown[], key: string) =>
  void ((toRaw(row) as Keyed)[ROW_KEY] = key);

/**
 * The keys of a list's rows, in order. A copy that stands in the list with its original gets its own; a gap,
 * as servers leave them, has an empty one.
 */
export function rowKeys(rows: readonly (readonly unknown[] | null)[]): string[] {
  const keys = rows.map((row) => (row ? rowKey(row) : ''));
  // Most often each row has its own, which is quickly seen of thousands.
  if (new Set(keys).size === keys.length) return keys;
  const taken = new Set<string>();
  return rows.map((row, place) => {
    if (!row) return '';
    let key = keys[place]!;
    if (taken.has(key)) key = (toRaw(row) as Keyed)[ROW_KEY] = newKey();
    taken.add(key);
    return key;
  });
}

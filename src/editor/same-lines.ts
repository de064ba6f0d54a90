/** Finds the lines of a list again in its next state: the server may have added some, wherever it likes. */
import { toRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { placeOf } from '@/document/detail-rows';
import { withoutThousands } from '@/document/numbers';
import { rowKey, setRowKey } from '@/document/row-key';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';

/** A list as it is, or as it was. */
export interface Lines extends Pick<ListView, 'headers' | 'ui'> {
  rows: readonly Cell[][];
}

/** The columns in which servers number lines, beside the one that a list names itself. */
const numbered = ['orderDetailId', 'id'];

/** What a line is about. */
const products = ['ProductID', 'title', 'ProTitle'];

/** Product, batch and unit: lines without a number go by these. */
const describing = [...products, 'ProductName', 'ord', 'ph', 'BatchNumber', 'unit', 'unitname'];

type Read = (row: Cell[]) => string;

/** Reads a column, however its name is written; nothing where the list lacks it. */
export function columnReader({ headers }: Pick<ListView, 'headers'>, column: string): Read | undefined {
  // Servers send null for a list without lines.
  const columns = headers ?? [];
  const place = columns.findIndex(({ dbname = '' }) => dbname.toLowerCase() === column.toLowerCase());
  const at = columns[place]?.index ?? place;
  return place < 0 ? undefined : (row) => String(cellContent(row[at]).value ?? '');
}

/** The number of a line, which rows may have with a minus. */
export const lineNumber = (id: unknown) => String(id ?? '').replace(/^-/, '');

/** The line with a number in a column. */
export function lineNumbered(list: ListView | undefined, column: string, id: unknown): Cell[] | undefined {
  const read = list && columnReader(list, column);
  const number = lineNumber(id);
  return read && number ? list.rows?.find((row) => row && lineNumber(read(row)) === number) : undefined;
}

/** Reads columns that both lists have. */
function readersOf(before: Lines, now: Lines, columns: string[]): [before: Read, now: Read][] {
  return columns.flatMap((column) => {
    const [readBefore, readNow] = [columnReader(before, column), columnReader(now, column)];
    return readBefore && readNow ? [[readBefore, readNow]] : [];
  });
}

function groupBy(rows: readonly Cell[][], read: Read): Map<string, Cell[][]> {
  const groups = new Map<string, Cell[][]>();
  for (const row of rows) {
    const text = read(row);
    const group = groups.get(text);
    if (group) group.push(row);
    else groups.set(text, [row]);
  }
  return groups;
}

/**
 * Gives the line that each one was before, for those that were there. Of the columns that say what a line is about, the first
 * that the lists have counts.
 */
export function findSameLines(before: Lines, now: Lines, about = products): Map<Cell[], Cell[]> {
  const same = new Map<Cell[], Cell[]>();
  const found = new Set<Cell[]>();
  function join(row: Cell[], old: Cell[]): void {
    if (same.has(row) || found.has(old)) return;
    same.set(row, old);
    found.add(old);
  }

  const [[productBefore, productNow] = [() => '', () => '']] = readersOf(before, now, about);
  const known = new Set(before.rows.map(productBefore));
  const present = new Set(now.rows.map(productNow));
  /** Two lines have the same number, though one of them is there with another number, too. */
  const areOthers = (old: Cell[], row: Cell[]) => {
    const [was, is] = [productBefore(old), productNow(row)];
    return was !== is && (known.has(is) || present.has(was));
  };

  const key = String(now.ui?.mobileaddlinkkey ?? '');
  const numbers = readersOf(before, now, [key, ...numbered]).map(([readBefore, readNow]) => {
    const groups = [groupBy(before.rows, readBefore), groupBy(now.rows, readNow)] as const;
    // Nothing, 0 and what several lines have are no numbers.
    const isOwn = (text: string) =>
      Number(text) !== 0 && groups.every((group) => (group.get(text)?.length ?? 1) === 1);
    const pairs = [...groups[1]].flatMap(([text, [row]]) => {
      const [old] = groups[0].get(text) ?? [];
      return old && isOwn(text) ? [{ row: row!, old }] : [];
    });
    // A server may number all lines anew with each answer, some by their places.
    const staysWithLines = pairs.length > 0 && !pairs.some(({ row, old }) => areOthers(old, row));
    const isNumber = (text: string) => staysWithLines && isOwn(text);
    if (staysWithLines) for (const { row, old } of pairs) join(row, old);
    return { tellApart: (old: Cell[], row: Cell[]) => isNumber(readBefore(old)) && isNumber(readNow(row)) };
  });

  const readers = readersOf(before, now, describing);
  const describe = (list: 0 | 1) => (row: Cell[]) => readers.map((read) => read[list](row)).join('\n');
  const isLeft = (old: Cell[]) => !found.has(old);
  const left = groupBy(before.rows.filter(isLeft), describe(0));
  for (const row of now.rows.filter((row) => !same.has(row))) {
    const alike = left.get(describe(1)(row)) ?? [];
    const old = alike.find((old) => isLeft(old) && !numbers.some(({ tellApart }) => tellApart(old, row)));
    if (old) join(row, old);
  }
  return same;
}

/** Whether two lists have the same lines, in the same order. */
export function areSameLines(before: ListView, now: ListView): boolean {
  const [old, rows] = [before, now].map(({ rows }) => (toRaw(rows) ?? []).filter(Boolean).map(toRaw));
  const same = findSameLines({ ...before, rows: old! }, { ...now, rows: rows! });
  return old!.length === rows!.length && rows!.every((row, place) => same.get(row) === old![place]);
}

/** The lines as they are, whatever becomes of them, with the keys that join rows and cards. */
export const copyOf = (lines: Lines): Lines => ({
  ...lines,
  rows: lines.rows.map((row) => {
    const copy = [...row];
    setRowKey(copy, rowKey(row));
    return copy;
  }),
});

/** Gives what each line was before by its key; or as above, if an answer has brought all of them anew. */
export function findKnown(before: Lines, now: Lines): Map<Cell[], Cell[]> {
  const byKey = new Map(before.rows.map((row) => [rowKey(row), row]));
  const known = now.rows.filter((row) => byKey.has(rowKey(row)));
  if (!known.length) return findSameLines(before, now);
  return new Map(known.map((row) => [row, byKey.get(rowKey(row))!]));
}

/** A column that two lists have, with its place in the rows of either. */
export interface SharedColumn {
  name: string;
  from: number;
  to: number;
}

export const sharedColumns = (own: ColumnHeader[], made: ColumnHeader[]): SharedColumn[] =>
  made
    .map(({ dbname = '', index }, place) => ({
      name: dbname,
      from: placeOf(own, dbname),
      to: index ?? place,
    }))
    .filter(({ from }) => from >= 0);

/** Whether two cells hold the same, however a number is written. */
export function isSame(one: Cell, other: Cell): boolean {
  if (one === other) return true;
  const [a, b] = [one, other].map((cell) => String(cellContent(cell).value ?? ''));
  return a === b || (a !== '' && b !== '' && Number(withoutThousands(a)) === Number(withoutThousands(b)));
}

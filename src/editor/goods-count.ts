/** How many pieces the rows of a list have. */
import { plainCell } from '@/document/cells';
import { leadingNumber, withoutNoise } from '@/document/numbers';
import type { Cell, ListView } from '@/shell/page-document';

/** Whether the quantities of a column add up; those of parent rows don't. */
export const holdsGoods = (column = ''): boolean => ['Num1', 'num1', 'NumPlan'].includes(column);

const textAt = (row: Cell[], place: number) => String(plainCell(row[place]) ?? '');

const numberIn = (quantity: Cell) => leadingNumber(String(plainCell(quantity) ?? '')) || 0;

/** A quantity with more pieces, or fewer. */
export const withPieces = (quantity: Cell, more: number): number => withoutNoise(numberIn(quantity) + more);

/** How many pieces a quantity is beyond another one. */
export const piecesBeyond = (quantity: Cell, other: Cell): number =>
  withoutNoise(numberIn(quantity) - numberIn(other));

/** Reads how many pieces a row has. */
export function quantityIn(headers: ListView['headers']): (row: Cell[]) => number {
  const place = headers.findIndex(({ dbname }) => holdsGoods(dbname));
  return (row) => numberIn(row[place]);
}

/** How many pieces each row of a list has, of those with a number. */
export function goodsById({ headers = [], rows }: Partial<ListView> = {}): Map<string, number> {
  const id = headers.findIndex(({ dbname }) => dbname?.toLowerCase() === 'id');
  const quantity = quantityIn(headers);
  const present = (rows ?? []).filter((row) => row && Number(textAt(row, id)));
  return new Map(present.map((row) => [textAt(row, id), quantity(row)]));
}

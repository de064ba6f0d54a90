import type { Product } from './products.ts';

/** Goods are counted one by one, and small ones in boxes too. */
export interface Unit {
  id: number;
  title: string;
  /** How many pieces it holds. */
  size: number;
}

/** Pieces in a box. */
export const BOX = 50;

/** Up to this price, goods are small. */
const SMALL = 50;

export const unitsOf = ({ unit, price }: Product): Unit[] => [
  { id: 1, title: unit, size: 1 },
  ...(unit === '个' && price < SMALL ? [{ id: 2, title: '箱', size: BOX }] : []),
];

export const unitOf = (product: Product, id: number): Unit =>
  unitsOf(product).find((unit) => unit.id === id) ?? unitsOf(product)[0]!;

/** Goods that are packed before they come in or go out, and the packages that they are in. */
import type { Product } from './products.ts';

/** A product of a bill, in a package. */
export interface PackedLine {
  /** That of the bill's line. */
  id: number;
  product: Product;
  quantity: number;
  /** Serial numbers, joined by ",". */
  serials: string;
}

export interface Package {
  id: number;
  /** What its label says. */
  code: string;
  isOut: boolean;
  /** The stock-in application, or the dispatch, that the goods belong to. */
  bill: number;
  unit: string;
  lines: PackedLine[];
  /** The package that it was put into. */
  parent?: Package;
}

export interface PackingBill {
  id: number;
  code: string;
  lines: { id: number; product: Product; quantity: number }[];
}

interface Store {
  applications: PackingBill[];
  dispatches: PackingBill[];
  packages: Package[];
}

/** The bills whose goods are packed: those that come in, or those that go out. */
export const packingBills = ({ applications, dispatches }: Store, isOut: boolean): PackingBill[] =>
  (isOut ? dispatches : applications).filter(({ lines }) => lines.length > 0);

/** What of a bill isn't in any package yet. */
export function unpacked(store: Store, isOut: boolean, id: number): PackedLine[] {
  const packed = store.packages
    .filter((one) => one.isOut === isOut && one.bill === id)
    .flatMap(({ lines }) => lines);
  const lines = packingBills(store, isOut).find((bill) => bill.id === id)?.lines ?? [];
  return lines
    .map(({ id, product, quantity }) => {
      const done = packed.filter((line) => line.id === id).reduce((sum, { quantity }) => sum + quantity, 0);
      return { id, product, quantity: quantity - done, serials: '' };
    })
    .filter(({ quantity }) => quantity > 0);
}

/** The packages of a bill that can be put into another one. */
export const loosePackages = ({ packages }: Store, isOut: boolean, bill: number): Package[] =>
  packages.filter((one) => one.isOut === isOut && one.bill === bill && !one.parent);

/** One bill of each kind has been begun. */
export function createPackages(store: Omit<Store, 'packages'>, nextId: () => number): Package[] {
  return [false, true].flatMap((isOut) => {
    const [bill] = packingBills({ ...store, packages: [] }, isOut);
    return bill!.lines.slice(0, 2).map(({ id, product, quantity }): Package => {
      const number = nextId();
      return {
        id: number,
        code: packageCode(number),
        isOut,
        bill: bill!.id,
        unit: '纸箱',
        lines: [{ id, product, quantity: Math.min(2, quantity), serials: '' }],
      };
    });
  });
}

export const packageCode = (id: number) => `BZ${String(id).padStart(8, '0')}`;

/** Those of goods that are in a package. */
export const knownSerials = ({ packages }: Pick<Store, 'packages'>): Set<string> =>
  new Set(packages.flatMap(({ lines }) => lines.flatMap(({ serials }) => serials.split(','))));

/** Each product has some pieces with a number of their own, by the code of the product. */
export function serialsInStock(store: Pick<Store, 'packages'>, product: string): string[] {
  const packed = knownSerials(store);
  return Array.from({ length: 99 }, (_, place) => `${product}-${String(place + 1).padStart(3, '0')}`).filter(
    (number) => !packed.has(number),
  );
}

export const english = {
  纸箱: 'Carton',
};

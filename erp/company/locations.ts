import type { Warehouse } from './warehouses.ts';

/** A place in a warehouse. */
export interface StorageLocation {
  id: number;
  title: string;
  /** What its label says to scanners. */
  code: string;
  warehouse: Warehouse;
  /** How much room there is: 1 enough, 2 too little, 0 for an empty place. */
  room: 0 | 1 | 2;
}

/** Each warehouse has three rows of six places. */
export const createLocations = (warehouses: Warehouse[]): StorageLocation[] =>
  warehouses.flatMap((warehouse, house) =>
    Array.from({ length: 18 }, (_, index) => {
      const id = house * 18 + index + 1;
      const place = `${'ABC'[Math.floor(index / 6)]}${String((index % 6) + 1).padStart(2, '0')}`;
      const room = id % 5 === 0 ? 0 : id % 3 === 0 ? 2 : 1;
      return { id, title: `${warehouse.title} ${place}`, code: `KW${house + 1}${place}`, warehouse, room };
    }),
  );

/** The places of one warehouse. */
export const locationsIn = (
  { locations }: { locations: StorageLocation[] },
  warehouse: number,
): StorageLocation[] => locations.filter((one) => one.warehouse.id === warehouse);

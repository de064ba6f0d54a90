import { OpenLines } from '../framework/details.ts';
import { day } from './dates.ts';
import type { Partner } from './partners.ts';
import type { Product } from './products.ts';
import type { Random } from './random.ts';
import type { Warehouse } from './warehouses.ts';

export interface DispatchLine {
  id: number;
  product: Product;
  quantity: number;
  batch: string;
  remark: string;
  /** Its place in the warehouse; 0 for none. */
  location: number;
  /** How much is taken of single batches, by their numbers. */
  taken: Map<string, number>;
  /** It was changed on a page of its own, and the form doesn't know yet. */
  isNews?: boolean;
}

/** Goods that a customer is to get from a warehouse, or a supplier brings there. What has been confirmed is done. */
export interface Dispatch {
  id: number;
  code: string;
  /** Whoever gets the goods, or brings them. */
  customer: Partner;
  warehouse: Warehouse;
  date: string;
  /** What is still to go or come. */
  lines: DispatchLine[];
  /** The same on the form that confirms it, with what was entered there. */
  picked: DispatchLine[];
  /** What was scanned on that form. */
  scanned: OpenLines<DispatchLine>;
}

interface Parts {
  customers: Partner[];
  products: Product[];
  warehouses: Warehouse[];
  nextId(): number;
}

export const dispatchLine = (id: number, product: Product, quantity: number): DispatchLine => ({
  id,
  product,
  quantity,
  batch: '',
  remark: '',
  location: 0,
  taken: new Map(),
});

/** Goods that someone has applied for. */
export const newDispatch = (
  id: number,
  { customer, warehouse, lines }: Pick<Dispatch, 'customer' | 'warehouse' | 'lines'>,
): Dispatch => ({
  id,
  code: `CK${day(0).replaceAll('-', '')}-${id}`,
  customer,
  warehouse,
  date: day(0),
  lines,
  picked: [],
  scanned: new OpenLines(`CK${id}`, []),
});

export const createDispatches = (
  sign: 'CK' | 'RK',
  count: number,
  { customers, products, warehouses, nextId }: Parts,
  random: Random,
): Dispatch[] =>
  Array.from({ length: count }, (_, age) => ({
    id: count - age,
    code: `${sign}${day(-age).replaceAll('-', '')}`,
    customer: random.pick(customers),
    warehouse: random.pick(warehouses),
    date: day(-age),
    lines: Array.from({ length: random.whole(2, 6) }, () => ({
      ...dispatchLine(nextId(), random.pick(products), random.whole(1, 30)),
      batch: `P${day(-random.whole(30, 200)).replaceAll('-', '')}`,
    })),
    picked: [],
    scanned: new OpenLines(`${sign}${count - age}`, []),
  }));

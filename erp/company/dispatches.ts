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
}

/** Goods that a customer is to get from a warehouse. What has been confirmed has left it. */
export interface Dispatch {
  id: number;
  code: string;
  customer: Partner;
  warehouse: Warehouse;
  date: string;
  /** What is still there. */
  lines: DispatchLine[];
  /** What was scanned on its way out. */
  scanned: OpenLines<DispatchLine>;
}

interface Parts {
  customers: Partner[];
  products: Product[];
  warehouses: Warehouse[];
  nextId(): number;
}

export const createDispatches = (
  count: number,
  { customers, products, warehouses, nextId }: Parts,
  random: Random,
): Dispatch[] =>
  Array.from({ length: count }, (_, age) => ({
    id: count - age,
    code: `CK${day(-age).replaceAll('-', '')}`,
    customer: random.pick(customers),
    warehouse: random.pick(warehouses),
    date: day(-age),
    lines: Array.from({ length: random.whole(2, 6) }, (): DispatchLine => ({
      id: nextId(),
      product: random.pick(products),
      quantity: random.whole(1, 30),
      batch: `P${day(-random.whole(30, 200)).replaceAll('-', '')}`,
      remark: '',
    })),
    scanned: new OpenLines(`${count - age}`, []),
  }));

import type { Company } from './company.ts';
import { day } from './dates.ts';
import type { Product } from './products.ts';
import type { Random } from './random.ts';
import type { Warehouse } from './warehouses.ts';

/** A line of goods that come in. */
export interface StockInLine {
  id: number;
  product: Product;
  quantity: number;
  /** Without tax. */
  price: number;
  batch: string;
  /** Serial numbers, joined by ",". */
  serials: string;
  /** How many boxes somebody has counted. */
  boxes?: string;
  /** Counted in boxes, too. */
  isBoxed: boolean;
  /** Its place in the warehouse; 0 for none. */
  location: number;
  remark: string;
}

/** Goods that are to come in. */
export interface StockInApplication {
  id: number;
  code: string;
  warehouse: Warehouse;
  date: string;
  /** What is still to come in. */
  lines: StockInLine[];
  /** The same on the form that stocks it in, with what was entered and scanned there. */
  picked: StockInLine[];
}

export const stockInLine = (id: number, product: Product, quantity: number): StockInLine => ({
  id,
  product,
  quantity,
  price: product.price,
  batch: '',
  serials: '',
  isBoxed: false,
  location: 0,
  remark: '',
});

type Goods = Pick<StockInLine, 'product' | 'quantity'> & Partial<StockInLine>;

/** Asks for goods to be stocked in. */
export function applyFor(
  { applications, nextId }: Company,
  warehouse: Warehouse,
  goods: Goods[],
): StockInApplication {
  const id = nextId();
  const application = {
    id,
    code: `RK${day(0).replaceAll('-', '')}-${id}`,
    warehouse,
    date: day(0),
    lines: goods.map((one) => ({ ...stockInLine(nextId(), one.product, one.quantity), ...one })),
    picked: [],
  };
  applications.unshift(application);
  return application;
}

interface Parts {
  products: Product[];
  warehouses: Warehouse[];
  nextId(): number;
}

export const createApplications = (
  count: number,
  { products, warehouses, nextId }: Parts,
  random: Random,
): StockInApplication[] =>
  Array.from({ length: count }, (_, age) => ({
    id: nextId(),
    code: `RK${day(-age).replaceAll('-', '')}`,
    warehouse: random.pick(warehouses),
    date: day(-age),
    lines: Array.from({ length: 4 }, (_, place) =>
      stockInLine(nextId(), products[(age * 7 + place * 5) % products.length]!, random.whole(1, 20) * 5),
    ),
    picked: [],
  }));

import { round } from './prices.ts';
import type { Product } from './products.ts';
import type { Warehouse } from './warehouses.ts';

/** What lies of a product in a warehouse. */
export interface StockEntry {
  product: Product;
  warehouse: Warehouse;
  quantity: number;
}

/** All goods of the company. What is stocked in, moved or sent out changes this, and the stock lists show it. */
export class Stock {
  readonly entries: StockEntry[] = [];

  /** How much there is of a product, in one warehouse or in all. */
  of(product: Product, warehouse?: Warehouse): number {
    return this.entries
      .filter((one) => one.product === product && (!warehouse || one.warehouse === warehouse))
      .reduce((sum, { quantity }) => sum + quantity, 0);
  }

  /** Puts goods into a warehouse; a negative quantity takes them out. */
  add(product: Product, warehouse: Warehouse, quantity: number): void {
    const known = this.entries.find((one) => one.product === product && one.warehouse === warehouse);
    if (known) known.quantity = round(known.quantity + quantity);
    else this.entries.push({ product, warehouse, quantity });
  }

  /** Takes goods out of whichever warehouses have them. */
  take(product: Product, quantity: number): void {
    let missing = quantity;
    for (const entry of this.entries.filter((one) => one.product === product)) {
      const taken = Math.min(missing, entry.quantity);
      entry.quantity = round(entry.quantity - taken);
      missing = round(missing - taken);
    }
  }
}

interface Goods {
  product: Product;
  quantity: number;
}

/** How much of a product there is on some lines. */
export const quantityOf = (lines: Goods[], product: Product): number =>
  round(lines.reduce((sum, line) => sum + (line.product === product ? line.quantity : 0), 0));

/** What is still to go or come on some lines, once goods of them have. */
export const linesLeft = <Line extends Goods>(lines: Line[], done: Goods[]): Line[] =>
  done.reduce((open, { product, quantity }) => {
    let rest = quantity;
    return open.flatMap((line) => {
      if (line.product !== product) return [line];
      const part = Math.min(rest, line.quantity);
      rest -= part;
      return part < line.quantity ? [{ ...line, quantity: round(line.quantity - part) }] : [];
    });
  }, lines);

/** The newest products are still to come. */
const COMING = 2;

export function createStock(products: Product[], warehouses: Warehouse[]): Stock {
  const stock = new Stock();
  products.slice(0, -COMING).forEach((product, index) =>
    warehouses.forEach((warehouse, place) => {
      stock.add(product, warehouse, 30 + ((index * 137 + place * 53) % 170));
    }),
  );
  return stock;
}

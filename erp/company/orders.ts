import { day } from './dates.ts';
import type { Partner } from './partners.ts';
import { currencies, priceFor, round, taxRate } from './prices.ts';
import type { Product } from './products.ts';
import type { Random } from './random.ts';
import type { Employee } from './staff.ts';
import type { Warehouse } from './warehouses.ts';

export interface OrderLine {
  id: number;
  product: Product;
  quantity: number;
  /** What has come of it so far. */
  arrived: number;
  /** With tax, before discount and concession. */
  price: number;
  discount: number;
  concession: number;
  invoiceType: number;
  taxRate: number;
  warehouse?: Warehouse;
  arrival: string;
  remark: string;
}

export const orderStates = [
  '草稿',
  '待审批',
  '审批通过',
  '审批退回',
  '部分收货',
  '已收货',
  '已作废',
] as const;
export type OrderState = (typeof orderStates)[number];

/** The part of an order that its form's fields hold. */
export interface OrderHead {
  title: string;
  supplier?: Partner;
  /** The id of one of the supplier's contacts. */
  contact: number;
  buyer: Employee;
  date: string;
  /** The first and the last day of delivery, joined by ",". */
  delivery: string;
  currency: number;
  rate: number;
  invoiceType: number;
  /** A place in `orderKinds`, counted from 1. */
  kind: number;
  freight: number;
  remark: string;
}

export const orderKinds = ['生产采购', '备货采购', '项目采购', '办公采购'];

export interface PurchaseOrder extends OrderHead {
  ord: number;
  code: string;
  state: OrderState;
  lines: OrderLine[];
  /** Rises with every change, so that two people can't overwrite each other. */
  version: number;
}

/** What one piece costs in the end. */
export const unitPrice = ({ price, quantity, discount, concession }: OrderLine) =>
  round(price * discount - (quantity ? concession / quantity : 0));

export const lineTotal = (line: OrderLine) => round(unitPrice(line) * line.quantity);

export const orderTotal = ({ lines }: { lines: OrderLine[] }) =>
  round(lines.reduce((sum, line) => sum + lineTotal(line), 0));

export function createLine(id: number, product: Product, quantity: number, warehouse?: Warehouse): OrderLine {
  const { price, invoiceType } = priceFor(product, quantity);
  return {
    id,
    product,
    quantity,
    arrived: 0,
    price,
    discount: 1,
    concession: 0,
    invoiceType,
    taxRate: taxRate(invoiceType),
    warehouse,
    arrival: day(7),
    remark: '',
  };
}

interface Parts {
  products: Product[];
  suppliers: Partner[];
  buyers: Employee[];
  warehouses: Warehouse[];
  nextId(): number;
}

/** Orders of the last half year, oldest first. Old ones are received; recent ones are on their way. */
export function createOrders(count: number, parts: Parts, random: Random): PurchaseOrder[] {
  const { products, suppliers, buyers, warehouses, nextId } = parts;
  return Array.from({ length: count }, (_, index) => {
    const age = Math.round(((count - 1 - index) / count) * 180);
    const supplier = random.pick(suppliers);
    const currency = currencies.find(({ id }) => id === supplier.currency)!;
    const first = random.whole(0, products.length - 1);
    const lines = Array.from({ length: random.whole(2, 9) }, (_, place) => {
      // Seven is prime to the number of products, so no product comes twice.
      const product = products[(first + place * 7) % products.length]!;
      const quantity = product.price > 100 ? random.whole(1, 12) : random.whole(2, 80) * 10;
      return createLine(nextId(), product, quantity, random.pick(warehouses));
    });
    const kind = random.whole(1, orderKinds.length);
    const orderState = state(age, random);
    lines.forEach((line, place) => (line.arrived = arrivedOf(line, place, orderState)));
    return {
      ord: index + 1,
      code: `CG${day(-age).replaceAll('-', '')}${String((index % 7) + 1).padStart(3, '0')}`,
      title: `${lines[0]!.product.category}${orderKinds[kind - 1]}`,
      state: orderState,
      supplier,
      contact: supplier.contacts[0]!.id,
      buyer: random.pick(buyers),
      date: day(-age),
      delivery: `${day(7 - age)},${day(14 - age)}`,
      currency: currency.id,
      rate: currency.rate,
      invoiceType: supplier.invoiceType,
      kind,
      freight: random.whole(0, 8) * 50,
      remark: '',
      lines,
      version: 1,
    };
  });
}

function state(age: number, random: Random): OrderState {
  if (random.next() < 0.03) return '已作废';
  if (age < 12) return random.pick(['草稿', '草稿', '待审批', '待审批', '审批退回']);
  if (age < 40) return random.pick(['待审批', '审批通过', '审批通过', '部分收货']);
  return random.next() < 0.9 ? '已收货' : '部分收货';
}

/** Of an order that is on its way, the first line has come, and half of the second. */
function arrivedOf({ quantity }: OrderLine, place: number, state: OrderState): number {
  if (state === '已收货') return quantity;
  if (state !== '部分收货' || place > 1) return 0;
  return place ? Math.floor(quantity / 2) : quantity;
}

export const english = {
  审批退回: 'Sent back',
  已作废: 'Cancelled',
  生产采购: 'Production',
  备货采购: 'Stock',
  项目采购: 'Project',
  办公采购: 'Office',
};

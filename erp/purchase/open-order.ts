import { createLine, type OrderLine, type PurchaseOrder } from '../company/orders.ts';
import { priceFor } from '../company/prices.ts';
import { openedForm, type OpenLines } from '../framework/details.ts';
import { type PageRequest, refuse } from '../framework/page.ts';
import { taken } from '../sales/products.ts';
import { inOrdersWords, readLines } from './lines.ts';

/** An order that someone has open. */
export interface OpenOrder {
  /** Absent until it is saved for the first time. */
  order?: PurchaseOrder;
  /** The order's version when it was opened. */
  version: number;
  lines: OpenLines<OrderLine>;
}

/** How many forms one user can have open; the oldest is forgotten first. */
const limit = 100;

export function remember({ session: { forms } }: PageRequest, opened: OpenOrder): void {
  forms.set(opened.lines.sign, opened);
  const [oldest] = forms.keys();
  if (forms.size > limit) forms.delete(oldest!);
}

/** Puts what the client shows of the lines into the open order, or request for goods, when it has posted them. */
function takeLines({ lines }: OpenOrder, request: PageRequest): void {
  const text = request.text('caigoulist') || inOrdersWords(request.text('yugoulist'));
  if (text) lines.take(readLines(text, lines.lines, request.company), request);
}

/** The order that a request belongs to, with the lines as its form holds them. */
export function heldOrder(request: PageRequest): OpenOrder {
  const opened = openedForm<OpenOrder>(request);
  takeLines(opened, request);
  return opened;
}

/** A price that was agreed for a quantity follows it; one that somebody typed stays. */
export function withQuantity(line: OrderLine, quantity: number): OrderLine {
  const agreed = line.price === priceFor(line.product, line.quantity).price;
  return { ...line, quantity, ...(agreed && { price: priceFor(line.product, quantity).price }) };
}

/** A product from the list; one that is there already counts up. */
export function addProduct({ lines }: OpenOrder, request: PageRequest): void {
  const { company } = request;
  const { product, unit } = taken(company, request.number('addData'));
  const known = lines.lines.find((line) => line.product === product);
  lines.put(
    known
      ? withQuantity(known, known.quantity + unit.size)
      : createLine(company.nextId(), product, unit.size),
  );
}

export const isEditable = (order?: PurchaseOrder) => !order || ['草稿', '审批退回'].includes(order.state);

/** The name of the server page that shows an order. */
export const orderPage = (order: PurchaseOrder) => (isEditable(order) ? 'caigoubill' : 'CaiGouDetails');

export function checkEditable(order?: PurchaseOrder): void {
  if (!isEditable(order)) refuse('该采购单已提交，不能修改');
}

export const english = {
  '该采购单已提交，不能修改': 'This order has been submitted and cannot be changed',
};

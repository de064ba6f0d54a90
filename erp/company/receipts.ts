import type { OrderLine, PurchaseOrder } from './orders.ts';
import type { Partner } from './partners.ts';
import type { Employee } from './staff.ts';
import type { Warehouse } from './warehouses.ts';

/** What has come of one line of an order. */
export interface ReceivedLine {
  /** That of the order's line, until the goods have been received: a line may come in several deliveries. */
  id: number;
  order: PurchaseOrder;
  line: OrderLine;
  quantity: number;
  warehouse?: Warehouse;
}

/** A delivery of a supplier, which may hold goods of several orders. */
export interface Receipt {
  id: number;
  code: string;
  title: string;
  supplier: Partner;
  receiver: Employee;
  date: string;
  remark: string;
  lines: ReceivedLine[];
}

/** What is still to come of a line. */
export const openQuantity = ({ quantity, arrived }: OrderLine) => Math.max(0, quantity - arrived);

/** The lines of which a supplier still owes something. */
export const openLines = (orders: PurchaseOrder[], supplier: Partner): ReceivedLine[] =>
  orders
    .filter((order) => order.supplier === supplier && ['审批通过', '部分收货'].includes(order.state))
    .flatMap((order) =>
      order.lines
        .filter((line) => openQuantity(line) > 0)
        .map((line) => ({
          id: line.id,
          order,
          line,
          quantity: openQuantity(line),
          warehouse: line.warehouse,
        })),
    );

/** One delivery for each order of which something has come. */
export const createReceipts = (orders: PurchaseOrder[]): Receipt[] =>
  orders
    .filter(({ supplier, lines }) => supplier && lines.some(({ arrived }) => arrived))
    .map((order, index) => {
      const [date = ''] = order.delivery.split(',');
      const lines = order.lines.filter(({ arrived }) => arrived);
      return {
        id: index + 1,
        code: receiptCode(date, index + 1),
        title: order.title,
        supplier: order.supplier!,
        receiver: order.buyer,
        date,
        remark: '',
        lines: lines.map((line) => ({
          id: line.id,
          order,
          line,
          quantity: line.arrived,
          warehouse: line.warehouse,
        })),
      };
    });

export const receiptCode = (date: string, id: number) =>
  `SH${date.replaceAll('-', '')}${String(id % 1000).padStart(3, '0')}`;

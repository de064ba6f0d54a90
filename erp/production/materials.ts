/** What the products of work orders are made of, and what the workshops have taken of it. */
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import type { Product } from '../company/products.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { records } from '../framework/records.ts';

/** A process of an order needs a material. */
export interface Need {
  id: number;
  order: WorkOrder;
  process: string;
  material: Product;
  /** For each piece of the product, with what gets lost on top, in percent. */
  perPiece: number;
  waste: number;
  /** What was requisitioned for it. */
  taken: number;
}

/** What a requisition has brought to a workshop, and how much of it is still there. */
export interface TakenMaterial {
  id: number;
  /** The number of the requisition. */
  code: string;
  order: WorkOrder;
  material: Product;
  left: number;
  /** Pieces with serial numbers go back as they came. */
  serials?: number;
}

/** Material that has left the warehouse, has come back, or is booked as waste. */
export interface MaterialBill {
  id: number;
  code: string;
  title: string;
  date: string;
  state: string;
  lines: { order: WorkOrder; material: Product; quantity: number }[];
}

const amounts = [2, 4, 2, 1.5];
const losses = [0, 5, 2, 3];

/** The first material of an order is needed by two of its processes. */
function needsOf(order: WorkOrder): Need[] {
  const { materials, processes, id } = order;
  const need = (place: number, process: number): Need => ({
    id: id * 1000 + process * 100 + place,
    order,
    process: processes[process % processes.length]!.title,
    material: materials[place]!,
    perPiece: amounts[place % amounts.length]!,
    waste: losses[place % losses.length]!,
    taken: 0,
  });
  return [...materials.map((_, place) => need(place, place)), need(0, processes.length - 1)];
}

const kinds = { requisition: 'LL', return: 'TL', waste: 'FL' };
export type BillKind = keyof typeof kinds;

type BillHead = Pick<MaterialBill, 'title' | 'date' | 'state'>;

const earlier = (days: number): BillHead => ({ title: '车间领料', date: day(-days), state: '已出库' });

export const materialRecords = records(({ workOrders, nextId }) => {
  const taken: TakenMaterial[] = [];
  const bills: Record<BillKind, MaterialBill[]> = { requisition: [], return: [], waste: [] };
  const records = {
    needs: workOrders.flatMap(needsOf),
    taken,
    bills,
    /** Notes a bill, and gives its number. */
    book(kind: BillKind, head: BillHead, lines: MaterialBill['lines']): string {
      const id = bills[kind].length + 1;
      const code = `${kinds[kind]}${head.date.replaceAll('-', '')}${String(id).padStart(3, '0')}`;
      bills[kind].unshift({ ...head, id, code, lines });
      return code;
    },
    /** Notes a requisition. Until it is used up, the material is there. */
    take(head: BillHead, lines: (MaterialBill['lines'][number] & { serials?: number })[]): void {
      const code = records.book('requisition', head, lines);
      taken.push(...lines.map((line) => ({ ...line, left: line.quantity, id: nextId(), code })));
    },
  };
  // Earlier requisitions have left something; bearings came twice.
  for (const [place, quantity] of [12, 5].entries()) {
    records.take(
      earlier(9 - place),
      workOrders.map((order, more) => ({
        order,
        material: order.materials[0]!,
        quantity: quantity + more,
      })),
    );
  }
  const [, order] = workOrders;
  records.take(earlier(2), [{ order: order!, material: order!.materials[2]!, quantity: 1, serials: 7 }]);
  return records;
});

/** What is still to be requisitioned for a need. */
export const openNeed = ({ order, perPiece, waste, taken }: Need): number =>
  round(Math.max(0, (order.quantity * perPiece * (100 + waste)) / 100 - taken));

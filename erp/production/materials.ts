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

const requisitionCode = (number: number) =>
  `LL${day(0).replaceAll('-', '')}${String(number).padStart(3, '0')}`;

export const materialRecords = records(({ workOrders, nextId }) => {
  const taken: TakenMaterial[] = [];
  const records = {
    needs: workOrders.flatMap(needsOf),
    taken,
    requisitions: 0,
    /** Notes what a requisition brings. */
    take(lines: Pick<TakenMaterial, 'order' | 'material' | 'left' | 'serials'>[]): void {
      const code = requisitionCode(++records.requisitions);
      taken.push(...lines.map((line) => ({ ...line, id: nextId(), code })));
    },
  };
  // Earlier requisitions have left something; bearings came twice.
  for (const rest of [12, 5]) {
    records.take(
      workOrders.map((order, place) => ({ order, material: order.materials[0]!, left: rest + place })),
    );
  }
  records.take([{ order: workOrders[1]!, material: workOrders[1]!.materials[2]!, left: 1, serials: 7 }]);
  return records;
});

/** What is still to be requisitioned for a need. */
export const openNeed = ({ order, perPiece, waste, taken }: Need): number =>
  round(Math.max(0, (order.quantity * perPiece * (100 + waste)) / 100 - taken));

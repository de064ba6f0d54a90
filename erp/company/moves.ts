import { day } from './dates.ts';
import type { Product } from './products.ts';
import type { Random } from './random.ts';
import type { Employee } from './staff.ts';
import type { Warehouse } from './warehouses.ts';

export const moveStates = ['待调拨', '调拨中', '已调入', '待审批'] as const;

/** Goods that go from one warehouse to another. */
export interface StockMove {
  id: number;
  code: string;
  title: string;
  from: Warehouse;
  to: Warehouse;
  applicant: Employee;
  product: Product;
  quantity: number;
  date: string;
  /** The day of arrival; empty until then. */
  arrival: string;
  state: (typeof moveStates)[number];
  remark?: string;
}

interface Parts {
  warehouses: Warehouse[];
  products: Product[];
  staff: Employee[];
}

/** Moves of the last two months, newest first. */
export function createMoves(
  count: number,
  { warehouses, products, staff }: Parts,
  random: Random,
): StockMove[] {
  return Array.from({ length: count }, (_, age) => {
    const place = random.whole(0, warehouses.length - 1);
    const product = random.pick(products);
    const state = age < 4 ? '待调拨' : age < 12 ? '调拨中' : '已调入';
    return {
      id: count - age,
      code: `DB${day(-age).replaceAll('-', '')}`,
      title: `${product.title}调拨`,
      from: warehouses[place]!,
      to: warehouses[(place + random.whole(1, warehouses.length - 1)) % warehouses.length]!,
      applicant: random.pick(staff),
      product,
      quantity: random.whole(1, 40) * 5,
      date: day(-age),
      arrival: state === '已调入' ? day(1 - age) : '',
      state,
    };
  });
}

export const english = {
  待调拨: 'To be moved',
  调拨中: 'On the way',
  已调入: 'Arrived',
};

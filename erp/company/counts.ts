import { day } from './dates.ts';
import type { Product } from './products.ts';
import type { Employee } from './staff.ts';
import type { Warehouse } from './warehouses.ts';

export const countStates = ['待盘点', '盘点中', '盘点结束'] as const;

/** A count of a warehouse: planned, under way or done. */
export interface StockCount {
  id: number;
  title: string;
  code: string;
  warehouse: Warehouse;
  counter: Employee;
  date: string;
  /** 1 counts what there is of each product, 2 each of its batches and pieces. */
  method: number;
  /** Nothing goes in or out meanwhile. */
  isLocked: boolean;
  /** Of a whole warehouse there are none. */
  products: Product[];
  /** What was entered for some of them. */
  entries?: Map<Product, PlanEntry>;
  remark: string;
  state: (typeof countStates)[number];
}

export interface PlanEntry {
  /** The number of the warehouse in which a product is looked for that the books don't know. */
  ku: string;
  lineintro: string;
}

interface Parts {
  warehouses: Warehouse[];
  products: Product[];
  staff: Employee[];
}

/** Those of the last weeks and of the coming ones, newest first. */
export const createCounts = (count: number, { warehouses, products, staff }: Parts): StockCount[] =>
  Array.from({ length: count }, (_, age) => {
    const warehouse = warehouses[age % warehouses.length]!;
    const date = day(3 - age * 2);
    return {
      id: count - age,
      title: `${warehouse.title}${age % 3 ? '月度' : '抽样'}盘点`,
      code: `PD${date.replaceAll('-', '')}`,
      warehouse,
      counter: staff[age % staff.length]!,
      date,
      method: 1,
      isLocked: false,
      products: age % 3 ? [] : products.slice(age, age + 4),
      remark: '',
      state: age < 2 ? '待盘点' : age < 3 ? '盘点中' : '盘点结束',
    };
  });

export const english = {
  待盘点: 'Planned',
  盘点中: 'Under way',
};

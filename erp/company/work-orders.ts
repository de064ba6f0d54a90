import type { Product } from './products.ts';

/** One step of making a product. */
export interface Process {
  id: number;
  title: string;
  /** What people have reported of it. */
  good: number;
  rework: number;
  scrap: number;
}

/** An order to a workshop to make a product. */
export interface WorkOrder {
  id: number;
  /** The code that people read, and that scanners read from the order's sheet. */
  code: string;
  product: Product;
  quantity: number;
  materials: Product[];
  /** Materials that were compared with the order, by their ids. */
  checked: Set<number>;
  processes: Process[];
}

const orders: [product: string, quantity: number, materials: string[], processes: string[]][] = [
  [
    '三相异步电动机',
    50,
    ['深沟球轴承', '内六角圆柱头螺栓', '弹簧垫圈', '铜芯护套电缆'],
    ['定子嵌线', '转子压装', '总装', '性能测试'],
  ],
  [
    '微型减速电机',
    120,
    ['滚针轴承', '十字槽自攻螺钉', '屏蔽控制电缆'],
    ['齿轮加工', '齿轮箱装配', '电机装配', '噪声测试', '包装'],
  ],
  ['标准气缸', 80, ['六角法兰面螺母', '气管快速接头'], ['缸筒珩磨', '活塞装配', '气密测试']],
];

export function createWorkOrders(products: Product[]): WorkOrder[] {
  const named = (name: string) => products.find(({ title }) => title.includes(name))!;
  let process = 0;
  return orders.map(([product, quantity, materials, processes], index) => ({
    id: index + 1,
    code: `PG0000${index + 1}`,
    product: named(product),
    quantity,
    materials: materials.map(named),
    checked: new Set(),
    processes: processes.map((title, place) => ({
      id: ++process,
      title,
      // The work on the last order has begun.
      good: index === orders.length - 1 && !place ? 24 : 0,
      rework: 0,
      scrap: 0,
    })),
  }));
}

export const processCode = ({ id }: Process) => `GX${String(id).padStart(3, '0')}`;
export const workerCode = ({ id }: { id: number }) => `RY${String(id).padStart(3, '0')}`;

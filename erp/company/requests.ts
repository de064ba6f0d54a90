import { day } from './dates.ts';
import { createLine, type OrderLine } from './orders.ts';
import type { Product } from './products.ts';
import type { Employee } from './staff.ts';

/** Goods that somebody has asked for, before anybody orders them. */
export interface GoodsRequest {
  id: number;
  code: string;
  title: string;
  asker: Employee;
  /** The day on which the goods are needed. */
  needed: string;
  remark: string;
  state: '待审批' | '审批通过';
  /** Who is to agree. */
  reviewers: Employee[];
  lines: OrderLine[];
}

export const requestCode = (id: number) => `YG${String(id).padStart(4, '0')}`;

interface Parts {
  products: Product[];
  askers: Employee[];
  reviewer: Employee;
  nextId(): number;
}

export const createRequests = ({ products, askers, reviewer, nextId }: Parts): GoodsRequest[] =>
  ['装配车间备件', '实验室耗材', '产线扩建'].map((title, place) => ({
    id: place + 1,
    code: requestCode(place + 1),
    title,
    asker: askers[place % askers.length]!,
    needed: day(place * 5),
    remark: '',
    state: place ? '待审批' : '审批通过',
    reviewers: [reviewer],
    lines: [0, 1, 2].map((line) =>
      createLine(nextId(), products[(place * 7 + line * 3) % products.length]!, (line + 1) * 10),
    ),
  }));

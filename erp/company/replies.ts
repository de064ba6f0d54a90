import { day } from './dates.ts';
import type { Employee } from './staff.ts';

/** What was agreed with a supplier about an order. */
export interface Reply {
  /** The order's number. */
  order: number;
  author: Employee;
  time: string;
  text: string;
  way: string;
  /** The day on which to get in touch again. */
  next: string;
}

export const replyTemplates = [
  '已与供应商确认交期，按计划到货',
  '供应商要求延期，等待书面说明',
  '已电话联系，对方稍后回复',
];

/** Some orders have been talked about before. */
export const createReplies = (orders: { ord: number; buyer: Employee; date: string }[]): Reply[] =>
  orders
    .filter(({ ord }) => ord % 3 !== 0)
    .map(({ ord, buyer, date }) => ({
      order: ord,
      author: buyer,
      time: `${date} 15:20`,
      text: replyTemplates[ord % replyTemplates.length]!,
      way: '电话',
      next: ord % 2 ? day(3) : '',
    }));

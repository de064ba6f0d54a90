import { day } from './dates.ts';
import type { Partner } from './partners.ts';
import type { Employee } from './staff.ts';

/** What an employee has agreed on with a contact, and what colleagues say of it. */
export interface Negotiation {
  customer: Partner;
  time: string;
  way: string;
  text: string;
  comments: { name: string; time: string; text: string }[];
}

const steps = [
  ['电话', '客户询问交货周期，希望两周内收到首批样品。'],
  ['上门拜访', '看过车间后确认了型号和数量，等客户内部审批预算。'],
  ['微信', '已发送修改后的报价单，付款方式改为货到三十天。'],
  ['电话', '对方采购经理同意价格，合同下周寄出。'],
] as const;

/** Four steps with each of the first customers, newest first. */
export const createNegotiations = (customers: Partner[], colleagues: Employee[]): Negotiation[] =>
  steps.toReversed().flatMap(([way, text], step) =>
    customers.slice(0, 12).map((customer, place) => {
      const date = day(-step * 6 - place / 3);
      const name = colleagues[(place + step) % colleagues.length]!.name;
      const comment = { name, time: `${date} 17:20`, text: '跟进及时，请同步给仓库备货。' };
      return { customer, time: `${date} 14:30`, way, text, comments: (place + step) % 3 ? [] : [comment] };
    }),
  );

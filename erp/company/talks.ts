import { day } from './dates.ts';
import type { Partner } from './partners.ts';

/** A call or a message with a customer, from the phone of the employee who imported it. */
export interface Talk {
  /** The customer's id. */
  customer: number;
  kind: string;
  phone: string;
  time: string;
  /** What was written, or how long the call took. */
  text: string;
}

/** One call with each customer. */
export const createTalks = (customers: Partner[]): Talk[] =>
  customers.map(({ id, contacts }, place) => ({
    customer: id,
    kind: '去电',
    phone: contacts[0]?.phone ?? '',
    time: `${day(-30 - (place % 12))} 10:15:00`,
    text: `通话${95 + (place % 12) * 20}秒`,
  }));

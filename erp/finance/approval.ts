import { places } from '../framework/answers.ts';
import { info, readList } from '../framework/details.ts';
import { refuse } from '../framework/page.ts';

interface Asked {
  amount: number;
}

/** The column in which a manager enters how much of an expense is approved. */
export const approved = info<Asked>('Approved', '审批金额', ({ amount }) => amount.toFixed(places.money), {
  dbtype: 'money',
  cansave: 1,
});

/** Approves expenses by the list that was posted, none with more than its amount. */
export function approve(list: string, expenses: Asked[], tooMuch: string): string {
  const amounts = readList(list).map(({ Approved }) => Number(Approved));
  if (amounts.some((amount, place) => amount > (expenses[place]?.amount ?? 0))) refuse(tooMuch);
  return '审批成功';
}

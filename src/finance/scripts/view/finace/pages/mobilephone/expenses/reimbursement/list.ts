/** The list of claims for expenses. */
import type { Step } from '@/cards/card-rules';
import { amount } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { leadingNumber } from '@/document/numbers';
import { expenseList } from '@/finance/expense-lists';

/** Nothing stands in the place of what is no amount. */
const amountOnly: Step = (placing) => {
  amount(placing);
  if (Number.isNaN(leadingNumber(textOf(placing.value)))) placing.item.text = '';
};

expenseList({
  titles: ['Title', 'payer'],
  status: ['ApproveStatus', 'Status', 'Process'],
  amounts: ['smoney', 'summoney'],
  written: amountOnly,
});

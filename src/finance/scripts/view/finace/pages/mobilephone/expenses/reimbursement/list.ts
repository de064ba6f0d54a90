/** The list of claims for expenses. */
import type { Step } from '@/cards/card-rules';
import { amount } from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import { leadingNumber } from '@/document/numbers';
import { expenseList } from '@/finance/expense-lists';

/** Nothing stands in the place of what is no amount. A column of texts shows them as they are. */
const amountOnly: Step = (placing) => {
  const { item, value, column = {} } = placing;
  amount(placing);
  const isAmount = Bill.isSupportFormatNumber(column);
  if (isAmount && Number.isNaN(leadingNumber(textOf(value)))) item.text = '';
};

expenseList({
  titles: ['Title', 'payer'],
  status: ['ApproveStatus', 'Status', 'Process'],
  amounts: ['smoney', 'summoney'],
  written: amountOnly,
});

import { orderTotal } from '../company/orders.ts';
import { answer, askForDecision, message } from '../framework/answers.ts';
import { hidden } from '../framework/fields.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';

/** A manager's decision: first the question, then, with the result, its effect. */
const approve: Page = (request) => {
  const order = request.company.orders.find(({ ord }) => ord === Number(request.query.get('ord')));
  if (order?.state !== '待审批') return refuse('该采购单已处理');
  // The page of the order has one field more in its panel, and closes when that is done.
  const isOnPage = request.query.has('details');
  if (!request.has('result')) return askForDecision(request, isOnPage ? [hidden('level', 1)] : []);
  order.state = request.number('result') === 1 ? '审批通过' : '审批退回';
  order.version++;
  return message(request, '审批成功', { target: isOnPage ? 'close' : 'self' });
};

/** What a month's orders of one kind may cost. */
const MONEY = 60_000;

const budgets: Page = (request) => {
  const order = request.company.orders.find(({ ord }) => ord === request.number('cgOrd'));
  if (!order) return refuse('该采购单已被删除');
  const left = {
    id: -1,
    bzname: '人民币',
    residuemoney: MONEY - orderTotal(order) * order.rate,
    inputtype: 1,
  };
  return answer(request, { json: { excesslist: [left] } } as object);
};

export const pages: Pages = {
  'sysn/view/store/caigou/CaiGouApprove.ashx': approve,
  'sysn/uview/buy/caigou/GetBudgetMoney.ashx': budgets,
};

export const english = {
  该采购单已处理: 'This order has been dealt with',
};

import type { PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { type OrderHead, type OrderLine, orderTotal, type PurchaseOrder } from '../company/orders.ts';
import { changedElsewhere, done, sheet } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { type PageRequest, refuse } from '../framework/page.ts';
import { readHead } from './head.ts';
import { checkEditable, type OpenOrder } from './open-order.ts';
import { planFields } from './plans.ts';

/** Above this, the user must agree before an order goes on. */
const budget = 100000;
/** Above this, several managers must approve. */
const jointReview = 300000;

/** Saves what is open; gives an answer only when someone else was faster. */
export function store(
  request: PageRequest,
  opened: OpenOrder,
  state: PurchaseOrder['state'],
): PageDocument | undefined {
  const { orders } = request.company;
  const { order, version, lines } = opened;
  if (order && (order.version !== version || !orders.includes(order))) return changedElsewhere(request);
  checkEditable(order);

  const saved = { ...readHead(request), lines: lines.lines, state, version: version + 1 };
  if (order) {
    Object.assign(order, saved);
  } else {
    const ord = Math.max(...orders.map((one) => one.ord)) + 1;
    const code = `CG${day(0).replaceAll('-', '')}${String(ord % 1000).padStart(3, '0')}`;
    opened.order = { ...saved, ord, code };
    orders.push(opened.order);
  }
  opened.version = saved.version;
  return undefined;
}

function check({ title, supplier, date, delivery, rate }: OrderHead, lines: OrderLine[]): void {
  if (!title) refuse('请填写采购主题');
  if (!supplier) refuse('请选择供应商');
  if (supplier.status === '已停用') refuse('该供应商已停用，请重新选择');
  if (!date) refuse('请选择采购日期');
  if (!(rate > 0)) refuse('汇率必须大于0');
  const [, last] = delivery.split(',');
  if (last && last < date) refuse('到货期限不能早于采购日期');
  if (!lines.length) refuse('请添加采购明细');
  for (const { product, quantity, price } of lines) {
    if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (!(price >= 0)) refuse(`单价不正确：${product.title}`);
  }
}

/** From the order to its approval: first the settlement sheet, then, for large sums, a joint review. */
export function submit(request: PageRequest, opened: OpenOrder): PageDocument {
  const head = readHead(request);
  const { lines } = opened.lines;
  check(head, lines);
  const total = orderTotal({ lines });
  const yuan = total * head.rate;

  if (!request.has('approver')) {
    if (yuan > budget) request.confirm('采购金额超过本月预算，是否继续？');
    return sheet(request, '采购结算', settlement(total, request));
  }
  if (!request.text('approver')) refuse('请选择审批人');
  if (!request.has('reviewers')) {
    const paid = request.text('paydate');
    if (paid && paid < head.date) request.confirm('付款日期早于采购日期，是否继续？');
    if (yuan > jointReview) return sheet(request, '选择审批人', reviewers(request));
  } else if (!request.text('reviewers')) {
    refuse('请选择会签人员');
  }
  return store(request, opened, '待审批') ?? done(request, '提交成功');
}

const managers = ({ company }: PageRequest) =>
  field.options(
    company.managers.map(({ id, name, department }) => ({ id, title: `${name}（${department.title}）` })),
  );

const settlement = (total: number, request: PageRequest) =>
  field.group('settlement', '采购结算', [
    field.money('money1', '采购总额', total, readonly),
    field.select('paytype', '付款方式', 1, field.choices(['货到付款', '预付全款', '月结30天']), required),
    field.date('paydate', '计划付款日期', day(30)),
    ...planFields({
      payment: 'fyhk',
      reconciliation: 'PayOutReconciliationType',
      invoice: 'invoicePlan',
    }),
    field.select('approver', '审批人', '', managers(request), required),
  ]);

export const reviewers = (request: PageRequest, title = '会签人员') =>
  field.group('review', title, [
    { dbname: 'reviewers', title, uitype: 'checkboxs', source: { options: managers(request) } },
  ]);

export const english = {
  提交审批: 'Submit for approval',
  会签人员: 'Joint reviewers',
  请选择会签人员: 'Please select the joint reviewers',
  采购结算: 'Settlement',
  采购总额: 'Order total',
  付款方式: 'Payment terms',
  货到付款: 'On delivery',
  预付全款: 'In advance',
  月结30天: '30 days',
  计划付款日期: 'Planned payment date',
  '采购金额超过本月预算，是否继续？': 'The order exceeds the budget of this month. Go on?',
  '付款日期早于采购日期，是否继续？': 'The payment is planned before the order date. Go on?',
  请填写采购主题: 'Please enter the order subject',
  请选择供应商: 'Please select the supplier',
  '该供应商已停用，请重新选择': 'This supplier is no longer in use, please select another one',
  请选择采购日期: 'Please select the order date',
  汇率必须大于0: 'The exchange rate must be above 0',
  到货期限不能早于采购日期: 'The delivery cannot end before the order date',
  请添加采购明细: 'Please add order lines',
};

/** What customers owe, and what they are to be invoiced for. Several plans can be confirmed at once. */
import { openAmount, type Receivable } from '../company/receivables.ts';
import { places } from '../framework/answers.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Pages, refuse } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';

const older = 'sysa/mobilephone/financeManage/';
const folder = `${older}moneyback/`;

/**
 * Exactly zero left counts as settled. The tabs and the state label both rest on this test, so a
 * partly paid plan stands under 未收款 until nothing is left.
 */
const isOpen = (plan: Receivable) => openAmount(plan) > 0;
/**
 * What was received matters only while something is open: with nothing received it gives 待收款, with
 * a part 部分收款.
 */
const state = (plan: Receivable) => (isOpen(plan) ? (plan.received ? '部分收款' : '待收款') : '已收款');
/**
 * Gives a text for display, 1234.5 as "￥ 1234.50"; sorting therefore takes the plain number from
 * the plan.
 */
const written = (amount: number) => `￥ ${amount.toFixed(places.money)}`;

/**
 * Spread first into both tables, so a member that a table names itself would win over the one
 * here.
 */
const shared = {
  rows: ({ company }: { company: { receivables: Receivable[] } }) => company.receivables,
  search: ({ contract }: Receivable) => [contract.customer.title, contract.code],
  sort: { 日期: ({ due }: Receivable) => due, 金额: ({ amount }: Receivable) => amount },
};

const plans = tablePage<Receivable>({
  ...shared,
  title: '收款管理',
  id: 'sysamobilephonefinanceManagemoneybacklist_list',
  tabs: { 未收款: isOpen, 已收款: (plan) => !isOpen(plan), 全部: () => true },
  filters: [{ dbname: 'due', title: '应收日期', value: ({ due }) => due, range: 'dates' }],
  // The keys are the names that the placeholders in link and fields refer to, so rename them
  // together. No field shows ord; it only fills the link.
  cells: (plan) => ({
    customer: plan.contract.customer.title,
    code: plan.contract.code,
    date1: plan.due,
    left: written(openAmount(plan)),
    state: state(plan),
    ord: plan.id,
  }),
  link: 'content.asp?ord={@ord}',
  fields: [
    { text: '{@customer}' },
    { text: '{@code}' },
    { text: '{@date1}' },
    { text: '{@left}', caption: '剩余应收' },
    { text: '{@state}', caption: '状态' },
  ],
  tools: [{ dbname: 'choose', title: '多选', cmdkey: '_url', url: 'list.asp' }],
});

/**
 * Lists the same plans, paid or not. It is served one folder above the details page, hence the
 * moneyback/ in its link.
 */
const invoices = tablePage<Receivable>({
  ...shared,
  title: '开票计划',
  id: 'sysamobilephonefinanceManageinvoicebacklist_list',
  // The kind of invoice follows from the id: 7 is odd and gives 增值税专用发票, 8 gives 增值税普通发票. The
  // amount is the whole one, whatever has been received.
  cells: ({ id, contract, amount, due }) => ({
    customer: contract.customer.title,
    code: contract.code,
    sort1: id % 2 ? '增值税专用发票' : '增值税普通发票',
    bzcode: '￥',
    money1: amount.toFixed(places.money),
    date1: due,
    ord: id,
  }),
  link: 'moneyback/content.asp?ord={@ord}',
  fields: [
    { text: '{@customer}' },
    { text: '{@code}' },
    { text: '{@sort1}' },
    { text: '{@bzcode} {@money1}' },
    { text: '{@date1}' },
  ],
});

/**
 * Without a save step the form gets no save button. A plan that isn't found is refused before any
 * field is built.
 */
const details = formPage({
  open(request) {
    const plan = request.named(request.company.receivables) ?? refuse('该记录已被删除');
    return recordToRead('收款计划详情', plan.id, [
      field.text('customer', '付款方', plan.contract.customer.title),
      field.text('code', '合同编号', plan.contract.code),
      field.text('amount', '应收金额', written(plan.amount)),
      field.text('left', '剩余应收', written(openAmount(plan))),
      field.text('due', '应收日期', plan.due),
    ]);
  },
});

/**
 * These paths must agree with the entries below and with the relative links of both tables, which
 * lead to the same details page.
 */
export const pages: Pages = {
  [`${folder}list.asp`]: plans,
  [`${folder}content.asp`]: details,
  [`${older}invoicebacklist.asp`]: invoices,
};

export const entries: Entry[] = [
  { title: '收款管理', ico: 'contract', url: `${folder}list.asp` },
  { title: '开票计划', ico: 'invoice', url: `${older}invoicebacklist.asp` },
];

/**
 * Keys must match the labels character for character, as texts are looked up whole or up to a
 * full-width colon.
 */
export const english = {
  收款管理: 'Amounts due',
  收款计划详情: 'Amount due',
  开票计划: 'Invoices to write',
  未收款: 'Open',
  已收款: 'Received',
  待收款: 'To be received',
  部分收款: 'Received in part',
  应收日期: 'Due on',
  票据类型: 'Kind of invoice',
  增值税专用发票: 'Special VAT invoice',
  批量收款: 'Several receipts',
  合并收款: 'One receipt',
  无可批量收款的数据: 'Please tick what was paid',
  无可合并收款的数据: 'Please tick what was paid',
};

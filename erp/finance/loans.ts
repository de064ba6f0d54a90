/**
 * Loans of employees. `/?open=sysa/mobilephone/financeManage/borrowadd.asp` applies for one,
 * `/?open=sysa/mobilephone/financeManage/reimburseadd.asp` returns it.
 */
import type { Field } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { places, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { askForApprover } from './older-forms.ts';

interface Loan {
  id: number;
  title: string;
  amount: number;
  /** What is still to be returned. */
  left: number;
  state: string;
}

const loans = records((): Loan[] => [
  { id: 1, title: '展会备用金', amount: 5000, left: 3000, state: '已付款' },
  { id: 2, title: '出差借款', amount: 1200, left: 0, state: '已还清' },
]);

const folder = 'sysa/mobilephone/financeManage/';

/** More has to be approved. */
const small = 1000;

/** The client knows these fields by their ids. */
const group = (title: string, fields: Field[]) =>
  field.group(
    'base',
    title,
    fields.map((one) => ({ ...one, id: one.dbname })),
  );

const apply = formPage({
  open: ({ company }) => ({
    id: 'sysamobilephonefinanceManageborrowadd_bill',
    title: '借款添加',
    groups: [
      group('借款信息', [
        field.text('title', '借款主题', '', required),
        field.text('catename', '借款人', company.user.name, readonly),
        field.money('allmoney', '借款金额', '', { ...required, type: 'money' }),
        field.text('bz', '币种', '人民币', readonly),
        field.date('date1', '借款日期', day(0), required),
        field.lines('intro', '备注', ''),
      ]),
    ],
    tools: [{ ...saveButton(), url: 'borrowadd.asp?__msgid=SysBillSave' }],
  }),
  save(request) {
    const left = request.number('allmoney');
    if (!(left > 0)) refuse('借款金额必须大于0');
    if (left > small && !request.text('approver')) return askForApprover(request);
    const known = loans(request.company);
    const state = left > small ? '待审批' : '已付款';
    known.push({ id: known.length + 1, title: request.text('title'), amount: left, left, state });
    return '保存成功';
  },
});

const giveBack = formPage({
  open: () => ({
    id: 'sysamobilephonefinanceManagereimburseadd_bill',
    title: '返还添加',
    groups: [
      group('返还信息', [
        field.link('loan', '借款', undefined, `../../../${folder}borrowlist.asp`, required),
        field.text('catename', '借款人', '', readonly),
        field.money('allmoney', '返还金额', '', { ...required, type: 'money' }),
        field.text('bz', '币种', '', readonly),
        field.date('date1', '返还日期', day(0), required),
      ]),
    ],
  }),
  save(request) {
    const loan =
      loans(request.company).find(({ id }) => id === request.number('loan')) ?? refuse('请选择借款');
    const amount = request.number('allmoney');
    if (!(amount > 0)) refuse('返还金额必须大于0');
    if (amount > loan.left) refuse('返还金额不能超过未还金额');
    loan.left -= amount;
    if (!loan.left) loan.state = '已还清';
    return '保存成功';
  },
});

const openLoans = tablePage<Loan>({
  title: '未还借款',
  id: 'sysamobilephonefinanceManageborrowlist_list',
  rows: ({ company }) => loans(company).filter(({ state }) => state === '已付款'),
  search: ({ title }) => [title],
  tabs: { 未还借款: () => true },
  cells: ({ id, title, left }, { company }) => ({
    title,
    jkName: company.user.name,
    moneyleft: left,
    bzName: '人民币',
    ord: id,
  }),
  fields: [
    { text: '{@title}' },
    { text: '{@jkName}' },
    { text: '{@moneyleft}', caption: '未还金额' },
    { text: '{@bzName}', caption: '币种' },
  ],
});

const money = { uitype: 'moneybox', dbtype: 'money' };

const allLoans = listPage<Loan>({
  title: '借款列表',
  rows: ({ company }) => loans(company),
  search: ({ title }) => [title],
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title },
    { dbname: 'Borrower', caption: '借款人', value: (_, { company }) => company.user.name },
    { dbname: 'Status', caption: '状态', value: ({ state }) => state },
    { dbname: 'Amount', caption: '借款金额', value: ({ amount }) => amount, front: 'sign', more: money },
    { dbname: 'Left', caption: '未还金额', value: ({ left }) => `￥ ${left.toFixed(places.money)}` },
    { dbname: 'sign', value: () => '￥' },
  ],
  tools: [addButton(`../../../../../../${folder}borrowadd.asp`)],
});

const list = 'sysn/view/finace/pages/expenses/loan/LoanList.ashx';

export const pages: Pages = {
  [`${folder}borrowadd.asp`]: apply,
  [`${folder}reimburseadd.asp`]: giveBack,
  [`${folder}borrowlist.asp`]: openLoans,
  [list]: allLoans,
};

export const entries: Entry[] = [
  { title: '借款列表', ico: 'finance', subject: 'expenses', url: list },
  {
    title: '借款返还',
    ico: 'moving',
    subject: 'expenses',
    url: 'sysa/mobilephone/financeManage/reimburseadd.asp',
  },
];

export const english = {
  借款列表: 'Loans',
  已还清: 'Returned',
  借款添加: 'New loan',
  返还添加: 'Return a loan',
  借款返还: 'Return a loan',
  借款信息: 'Loan',
  返还信息: 'Return',
  借款: 'Loan',
  借款主题: 'Subject of the loan',
  借款人: 'Borrower',
  借款金额: 'Amount of the loan',
  借款日期: 'Date of the loan',
  返还金额: 'Amount returned',
  返还日期: 'Returned on',
  未还借款: 'Open loans',
  未还金额: 'Still open',
  请选择借款: 'Please select a loan',
  借款金额必须大于0: 'The amount must be above 0',
  返还金额必须大于0: 'The amount must be above 0',
  返还金额不能超过未还金额: 'No more can be returned than is open',
};

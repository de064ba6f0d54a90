/**
 * What customers have paid. `/?open=` and `MobilePayBackSureAddFirst.ashx` below the folder of these pages confirm a
 * payment: who has paid, then by which means, and for which products.
 */
import type { Field, Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import type { Product } from '../company/products.ts';
import type { Contract } from '../company/sales.ts';
import { call, changes, places, run, saveButton } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/';
const ADVANCES = '2';

/** The contracts that are still to be paid. */
const unpaid = ({ sales }: Company): Contract[] => sales.contracts.filter(({ state }) => state === '执行中');

const payerOf = (request: PageRequest): Partner =>
  request.named(request.company.customers, 'company') ?? unpaid(request.company)[0]!.customer;

const first = formPage({
  open: (request) => ({
    title: '收款确认',
    groups: [
      field.group('payer', '付款方', [
        field.link(
          'Company',
          '付款客户',
          payerOf(request),
          '../../../../../../../sysn/view/sales/customer/CustomerList.ashx',
          required,
        ),
      ]),
    ],
    tools: [saveButton('下一步')],
  }),
  save(request) {
    const payer = request.number('Company') || refuse('请选择付款客户');
    if (!unpaid(request.company).some(({ customer }) => customer.id === payer))
      refuse('该客户没有待收款的合同');
    return run(request, call('app.OpenUrl', `${folder}MobilePayBackSureAddSecond.ashx?company=${payer}`));
  },
});

const column = (dbname: string, title: string, cell: DetailColumn<Contract>['cell'], uitype = 'textbox') => ({
  header: { dbname, title, uitype, visible: true, nshow: true, ...readonly },
  cell,
  shown: true,
});

const columns: DetailColumn<Contract>[] = [
  { header: { dbname: 'PaybackIds', cansave: 1 }, cell: ({ id }) => id },
  column('title', '合同编号', ({ code }) => code),
  column('Money1', '应收金额', ({ amount }) => amount.toFixed(places.money), 'moneybox'),
  {
    ...column('ProductDetail', '产品明细', ({ id }) => `contract=${id}`, 'none'),
    header: {
      dbname: 'ProductDetail',
      title: '产品明细',
      uitype: 'none',
      display: 'editable',
      visible: true,
      nshow: true,
    },
  },
];

/** The means of payment that are ticked say what is asked for. */
function groups(request: PageRequest, means: string): Group[] {
  const payer = payerOf(request);
  const contracts = unpaid(request.company).filter(({ customer }) => customer === payer);
  const hasAdvances = means.split(',').includes(ADVANCES);
  const advances: Field = field.field('none', 'AdvancesRecDetail', '预收款', '预收款明细');
  return [
    field.group('base', '收款信息', [
      field.text('CompanyName', '', payer.title, { fronttext: '付款方：' }),
      field.text('Date1', '收款日期', day(0)),
      field.hidden('Company', payer.id),
      field.hidden('Bz', 1),
    ]),
    field.group('means', '收款方式', [
      field.field('checkboxs', 'PaybackType', '收款方式', means, {
        source: { options: field.choices(['银行转账', '预收款', '现金']) },
        callback: [{ procname: 'PaybackTypeChangeCallBack' }],
      }),
    ]),
    { ...field.group('advances', '预收款', [advances]), visible: hasAdvances },
    field.group('lines', '收款明细', [
      detailList('payBackSureList', '收款明细', columns, new OpenLines('', contracts)),
    ]),
  ];
}

const second = formPage({
  open: (request) => ({
    title: '收款确认',
    groups: groups(request, '1'),
    tools: [saveButton('确认收款')],
  }),
  changed: (request) =>
    changes(groups(request, request.text('PaybackType') || refuse('请至少选择一种收款方式')), []),
  save: () => '收款确认成功',
});

const advances = listPage<{ id: number; title: string; amount: number }>({
  title: '预收款明细',
  rows: () => [{ id: 7, title: '展会订金', amount: 2000 }],
  search: ({ title }) => [title],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'money1', caption: '可用金额', value: ({ amount }) => amount, places: places.money },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

const products = listPage<Product>({
  title: '合同产品',
  rows: (request) => {
    const contract = request.named(request.company.sales.contracts, 'contract');
    return contract ? [contract.product] : [];
  },
  search: ({ title, code }) => [title, code],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'order1', caption: '产品编号', value: ({ code }) => code },
    { dbname: 'unitname', caption: '单位', value: ({ unit }) => unit },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

export const pages: Pages = {
  [`${folder}MobilePayBackSureAddFirst.ashx`]: first,
  [`${folder}MobilePayBackSureAddSecond.ashx`]: second,
  [`${folder}MobilePayBackSureAdvanceList.ashx`]: advances,
  [`${folder}MobilePayBackSureProductList.ashx`]: products,
};

export const entries: Entry[] = [
  {
    title: '收款确认',
    ico: 'approval',
    url: 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSureAddFirst.ashx',
  },
];

export const english = {
  收款确认: 'Confirm a payment',
  付款方: 'Payer',
  付款客户: 'Customer who pays',
  收款日期: 'Day of payment',
  收款方式: 'Means of payment',
  预收款: 'Advance payment',
  预收款明细: 'Advance payment lines',
  收款明细: 'Payment lines',
  应收金额: 'Amount due',
  确认收款: 'Confirm',
  收款确认成功: 'Payment confirmed, successful',
  请至少选择一种收款方式: 'Tick at least one means of payment',
  请选择付款客户: 'Choose the customer who pays',
  该客户没有待收款的合同: 'This customer has no contract to pay',
  合同产品: 'Products of the contract',
  可用金额: 'Amount left',
  银行转账: 'Bank transfer',
  现金: 'Cash',
};

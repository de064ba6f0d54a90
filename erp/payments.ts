/**
 * What customers have paid. `/?open=` and `MobilePayBackSureAddFirst.ashx` below the folder of these pages confirm a
 * payment: who has paid, then by which means, and for which products.
 */
import type { Field, Group } from '../src/shell/page-document.ts';
import { day } from './company/dates.ts';
import type { Partner } from './company/partners.ts';
import type { Product } from './company/products.ts';
import { call, callback, changes, done, form, places, run } from './framework/answers.ts';
import { type DetailColumn, detailList, OpenLines } from './framework/details.ts';
import * as field from './framework/fields.ts';
import { readonly, required } from './framework/fields.ts';
import { listPage } from './framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from './framework/page.ts';

/**
 * Takes the user through two forms and supplies the two lists that go with the second. The first
 * form hands the chosen customer on in the query of the second one's address, and the second reads
 * it from there on each of its requests. Ticking a means of payment posts back to the second form,
 * which builds its groups again with the advances shown or hidden. The instalments are the same
 * for whichever customer is chosen.
 */
const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/';
/**
 * Both forms send this command from their button; only the title differs.
 */
const save = { dbname: 'bill.dosave', cmdkey: 'bill.dosave' };
/**
 * The value of '预收款' among the means of payment, as text, because ticked values arrive joined by
 * commas.
 */
const ADVANCES = '2';

/**
 * The list of advances uses this shape too, with a title in place of the contract's number.
 */
interface Instalment {
  id: number;
  contract: string;
  amount: number;
}

const instalments: Instalment[] = [
  { id: 1, contract: 'HT20240518003', amount: 12600 },
  { id: 2, contract: 'HT20240602001', amount: 4850 },
];

/**
 * Without a company in the query the number is 0, and an id that no customer has finds nothing
 * either; the first customer then stands in, so the company needs at least one.
 */
const payerOf = ({ company, query }: PageRequest): Partner =>
  company.customers.find(({ id }) => id === Number(query.get('company'))) ?? company.customers[0]!;

const first: Page = (request) => {
  if (request.command === 'SysBillSave') {
    // An empty choice is 0 and is refused here, before the client is sent on.
    const company = request.number('Company') || refuse('请选择付款客户');
    return run(request, call('app.OpenUrl', `${folder}MobilePayBackSureAddSecond.ashx?company=${company}`));
  }
  return form(request, {
    title: '收款确认',
    groups: [
      field.group('payer', '付款方', [
        field.link(
          'Company',
          '付款客户',
          request.company.customers[0],
          '../../../../../../../sysn/view/sales/customer/CustomerList.ashx',
          required,
        ),
      ]),
    ],
    tools: [{ ...save, title: '下一步' }],
  });
};

/**
 * Builds a read-only column that is shown. A column that differs in more than its uitype has to
 * replace the header.
 */
const column = (
  dbname: string,
  title: string,
  cell: DetailColumn<Instalment>['cell'],
  uitype = 'textbox',
) => ({
  header: { dbname, title, uitype, visible: true, nshow: true, ...readonly },
  cell,
  shown: true,
});

/**
 * The product column replaces the whole header, because spreading the old one would keep its
 * read-only settings. Its cell is text such as 'contract=1', in the form of the query that the
 * product list reads.
 */
const columns: DetailColumn<Instalment>[] = [
  { header: { dbname: 'PaybackIds', cansave: 1 }, cell: ({ id }) => id },
  column('title', '合同编号', ({ contract }) => contract),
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
  // Split before comparing, so '1,2' contains the advances but a value like '12' wouldn't.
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
      detailList('payBackSureList', '收款明细', columns, new OpenLines('', instalments)),
    ]),
  ];
}

const second: Page = (request) => {
  const means = request.text('PaybackType');
  // A changed tick is handled before saving and answers with the groups only. With nothing ticked
  // it is refused, so the form doesn't go on without a means of payment.
  if (request.event === 'PaybackTypeChangeCallBack') {
    if (!means) refuse('请至少选择一种收款方式');
    return callback(request, changes(groups(request, means), []));
  }
  if (request.command === 'SysBillSave') return done(request, '收款确认成功');
  // The first means of payment is ticked when the form opens, which leaves the advances hidden.
  return form(request, {
    title: '收款确认',
    groups: groups(request, '1'),
    tools: [{ ...save, title: '确认收款' }],
  });
};

const advances = listPage<Instalment>({
  title: '预收款明细',
  rows: () => [{ id: 7, contract: '展会订金', amount: 2000 }],
  search: ({ contract }) => [contract],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ contract }) => contract },
    { dbname: 'money1', caption: '可用金额', value: ({ amount }) => amount, places: places.money },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

const products = listPage<Product>({
  title: '合同产品',
  // The contract's id decides how many products there are: 1 gives 3, 2 gives 4, and a missing one
  // counts as 0 and gives 2. Text that is no number gives an empty list, since slice takes NaN as
  // 0.
  rows: ({ company, query }) => company.products.slice(0, 2 + Number(query.get('contract'))),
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

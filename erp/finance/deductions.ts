/**
 * What can be offset against a payment of a customer: what it has paid ahead, and what the company owes it. The first step
 * of confirming a payment offers both.
 */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { sumOf } from '../company/receivables.ts';
import { call, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  OpenLines,
  readList,
  recordToRead,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { complain } from './receipts.ts';

interface Deductible {
  id: number;
  code: string;
  customer: Partner;
  amount: number;
  date: string;
}

const root = 'sysn/uview/finace/Pages/MobilePhone/Payback/';

/** Each customer has a few. */
const create = (code: string, amounts: number[], customer: Partner): Deductible[] =>
  amounts.map((amount, place) => ({
    id: customer.id * 10 + place,
    code: `${code}-${customer.id}-0${place + 1}`,
    customer,
    amount,
    date: day(-place * 9 - 4),
  }));

const advancesOf = (customer: Partner) => create('YSK', [3000, 1250.5, 800], customer);
const payablesOf = (customer: Partner) => create('YFK', [960, 2400.8, 150, 75], customer);
const allAdvances = ({ customers }: Company) => customers.flatMap(advancesOf);

const money = { uitype: 'moneybox', dbtype: 'money', numbit: places.money };

interface Offer {
  title: string;
  /** The client knows these lists by their names, and the amounts that are entered there. */
  list: 'Bankin2' | 'bankout2';
  entry: 'AdvancesRecMoney1' | 'CashBalanceMoney1';
  linesOf(customer: Partner): Deductible[];
  columns: DetailColumn<Deductible>[];
  /** The fields of the payment: what was deducted, and from which documents. */
  amount: string;
  chosen: string;
}

/** What was deducted before, as its field keeps it: "12:300.00,13:20.00". */
const readChoice = (text: string) =>
  new Map(text.split(',').map((one) => one.split(':') as [string, string]));

function offerPage({ title, list, entry, linesOf, columns, amount, chosen }: Offer): Page {
  const linesIn = ({ company, query }: PageRequest) => {
    const customer = company.customers.find(({ id }) => id === Number(query.get('Company')));
    return linesOf(customer ?? refuse('请选择付款方'));
  };
  return formPage({
    open(request) {
      const before = readChoice(request.query.get(chosen) ?? '');
      const entered = input<Deductible>(entry, '抵扣金额', ({ id }) => before.get(String(id)) ?? '', money);
      const lines = new OpenLines('', linesIn(request));
      return {
        title,
        groups: [
          field.group('base', '', [
            field.money('SumMoney', '本次抵扣合计', '', {
              formula: `sum('${entry}')`,
              visible: false,
              nshow: false,
            }),
          ]),
          field.group('lines', `${title}明细`, [
            detailList(list, `${title}明细`, [carried('id', ({ id }) => id), ...columns, entered], lines),
          ]),
        ],
        tools: [saveButton('确定')],
      };
    },
    save(request) {
      const known = linesIn(request);
      const rows = readList(request.text(list)).map((row) => ({
        id: Number(row.id),
        used: Number(row[entry]),
      }));
      const isTooMuch = ({ id, used }: (typeof rows)[0]) =>
        used > (known.find((one) => one.id === id)?.amount ?? 0);
      const excess = rows.map((row) => (isTooMuch(row) ? '抵扣金额不能超过可抵扣金额' : ''));
      const complaint = complain(request, list, entry, excess);
      if (complaint) return complaint;
      const taken = rows.filter(({ used }) => used > 0);
      const values = {
        [amount]: sumOf(...taken.map(({ used }) => used)).toFixed(places.money),
        [chosen]: taken.map(({ id, used }) => `${id}:${used.toFixed(places.money)}`).join(),
      };
      return run(request, call('window.UpdateFieldValue', values));
    },
  });
}

const left = info<Deductible>('Left', '可抵扣金额', ({ amount }) => amount.toFixed(places.money), readonly);

const advances = offerPage({
  title: '预收款',
  list: 'Bankin2',
  entry: 'AdvancesRecMoney1',
  linesOf: advancesOf,
  columns: [info('Code', '预收编号', ({ code }) => code), info('Date', '收款日期', ({ date }) => date), left],
  amount: 'AdvancesRecMoney1',
  chosen: 'AdvancesRecSaveInfo',
});

/** The classes of documents from which payables come: purchases, and work that others do. */
const classes = [0, 0, 5, 4];

const payables = offerPage({
  title: '应付款',
  list: 'bankout2',
  entry: 'CashBalanceMoney1',
  linesOf: payablesOf,
  columns: [
    info('CaigouTitle', '主题', ({ code }) => code),
    carried('Cls', ({ id }) => classes[id % 10]),
    carried('ExchangeGoodsID', ({ id }) => Number(id % 10 === 1)),
    carried('cgUrl', ({ id }) => (id % 10 ? '' : '/../sysn/view/store/caigou/CaiGouDetails.ashx?ord=270')),
    left,
  ],
  amount: 'PayOutMoney1',
  chosen: 'PayOutMoney1Save',
});

const prepaid = listPage<Deductible>({
  title: '预收款列表',
  rows: ({ company }) => allAdvances(company),
  search: ({ code, customer }) => [code, customer.title],
  columns: [
    {
      dbname: 'Code',
      caption: '预收主题',
      value: ({ id, code }) => `<a onclick="app.OpenUrl('Advance.ashx?ord=${id}',1)">${code}</a>`,
    },
    { dbname: 'Customer', caption: '付款方', value: ({ customer }) => customer.title },
    { dbname: 'Money1', caption: '收款金额', value: ({ amount }) => `￥ ${amount.toFixed(places.money)}` },
    { dbname: 'Date', caption: '收款日期', value: ({ date }) => date },
  ],
  sort: ['Date'],
});

const advance = formPage({
  open(request) {
    const { id, code, customer, amount, date } =
      request.named(allAdvances(request.company)) ?? refuse('该记录已被删除');
    return recordToRead('预收款详情', id, [
      field.text('Code', '预收编号', code),
      field.text('Customer', '付款方', customer.title),
      field.text('Money1', '收款金额', `￥ ${amount.toFixed(places.money)}`),
      field.text('Date', '收款日期', date),
    ]);
  },
});

export const pages: Pages = {
  [`${root}PaybackSure/MobilePayBackSureAdvanceList.ashx`]: advances,
  [`${root}PaybackSure/MobilePayBackSurePayoutList.ashx`]: payables,
  [`${root}PrePayback/MobilePayBackSureList.ashx`]: prepaid,
  [`${root}PrePayback/Advance.ashx`]: advance,
};

export const entries: Entry[] = [
  { title: '预收款列表', ico: 'receiving', url: `${root}PrePayback/MobilePayBackSureList.ashx` },
];

export const english = {
  预收款列表: 'Advance payments',
  预收款详情: 'Advance payment',
  预收款明细: 'Advance payments',
  应付款明细: 'Payables',
  预收编号: 'Number',
  预收主题: 'Subject',
  可抵扣金额: 'Can be offset',
  本次抵扣合计: 'Offset in all',
  抵扣金额不能超过可抵扣金额: 'No more can be offset than there is',
  请选择付款方: 'Please choose who pays',
  采购换货主题: 'Exchange',
  整单委外主题: 'Order to a partner',
  工序委外主题: 'Step by a partner',
};

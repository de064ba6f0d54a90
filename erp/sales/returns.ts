/** Goods that customers send back: the form, the page of a line, and the list. They are chosen from contracts. */
import { randomUUID } from 'node:crypto';
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { applyFor } from '../company/applications.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { priceFor, round, taxRate } from '../company/prices.ts';
import { call, form, places, run } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, info, input, listToRead, openedForm, OpenLines, quantityColumn, readList } from '../framework/details.ts'; // prettier-ignore
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { addButton, listPage, placed } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import {
  checkReturn,
  columns as columnsOfContracts,
  type Line,
  lineOf,
  linesOf,
  takeBack,
} from './after-sales.ts';

interface ReturnedLine extends Line {
  /** With tax. */
  price: number;
  /** In percent. */
  taxRate: number;
}

interface Return {
  id: number;
  code: string;
  customer: Partner;
  date: string;
  remark: string;
  state: '待审批' | '审批通过';
  lines: ReturnedLine[];
}

function returned(line: Line, quantity = 1): ReturnedLine {
  const { price, invoiceType } = priceFor(line.product, quantity);
  return { ...line, quantity, price, taxRate: taxRate(invoiceType) };
}

const amountOf = ({ price, quantity }: ReturnedLine) => round(price * quantity);
const sum = (lines: ReturnedLine[], value: (line: ReturnedLine) => number) =>
  round(lines.reduce((total, line) => total + value(line), 0));

const returns = records((company): Return[] =>
  company.customers.slice(0, 6).map((customer, place) => ({
    id: place + 1,
    code: `TH${String(place + 1).padStart(4, '0')}`,
    customer,
    date: day(place * 4 - 24),
    remark: '',
    state: place > 3 ? '待审批' : '审批通过',
    lines: linesOf(company, customer.id)
      .slice(0, 2)
      .map((line) => returned(line, 2)),
  })),
);

// The form

const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);
const money = { uitype: 'moneybox', numbit: places.money, cansave: 1 } as const;

const columns: DetailColumn<ReturnedLine>[] = [
  ...columnsOfContracts.filter(({ header }) => header.dbname !== 'num1'),
  carried('mxid', ({ id }) => id),
  input('num1', '数量', ({ quantity }) => quantity, { ...quantityColumn, ...computes('num1') }),
  input('PriceIncludeTax', '含税单价', ({ price }) => price, { ...money, ...computes('PriceIncludeTax') }),
  info('MoneyAfterTax', '金额', amountOf, money),
];

type Opened = OpenLines<ReturnedLine>;

/** The lines as the form has them, and what was picked for it. */
function openedBy(request: PageRequest): Opened {
  const lines = openedForm<Opened>(request);
  const text = request.text('thlist');
  const posted = readList(text).map(({ id, num1, PriceIncludeTax }) => ({
    ...(lines.find(Number(id)) ?? returned(lineOf(request.company, Number(id)))),
    quantity: Number(num1),
    price: Number(PriceIncludeTax),
  }));
  if (text) lines.take(posted, request);
  const added = request.number('addData');
  if (added && !lines.find(added)) lines.put(returned(lineOf(request.company, added)));
  return lines;
}

const details = (lines: Opened): Group =>
  field.group('details', '退货明细', [
    field.addingButtons('0'),
    detailList('thlist', '退货明细', columns, lines, 'MoneyAfterTax'),
  ]);

const returnForm = formPage<Opened>({
  open({ company, session }) {
    const lines: Opened = new OpenLines(randomUUID(), []);
    session.forms.set(lines.sign, lines);
    const customers = '../../../../sysn/view/sales/customer/CustomerList.ashx';
    return {
      title: '销售退货添加',
      tools: [],
      groups: [
        field.group('base', '基本信息', [
          field.link('Company', '客户', company.customers[0], customers, required),
          field.select('bz', '币种', 1, field.choices(['人民币', '美元']), required),
          field.lines('intro', '备注', ''),
          field.hidden('formsign', lines.sign),
        ]),
        details(lines),
      ],
    };
  },
  held: openedBy,
  changed: (_, lines) => ({ newbill: { groups: [details(lines)] } }),
  openLine: (request) => openLineOn(request, 'ContractthMxEdit.ashx'),
  deleteLine: (request, lines) => lines.remove(request.number('keyfieldvalue')),
  save(request, { lines }) {
    const { company } = request;
    if (!lines.length) refuse('请添加明细');
    const customer =
      company.customers.find(({ id }) => id === request.number('Company')) ?? refuse('请选择客户');
    for (const line of lines) checkReturn(company, line, customer.id);
    takeBack(company, lines);
    const known = returns(company);
    const id = known.length + 1;
    known.push({
      id,
      code: `TH${String(id).padStart(4, '0')}`,
      customer,
      date: day(0),
      remark: request.text('intro'),
      state: '待审批',
      lines,
    });
    return '保存成功';
  },
});

// A line

function openLine(request: PageRequest) {
  const lines = openedBy(request);
  return { lines, line: lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除') };
}

const linePage = formPage({
  open(request) {
    const { lines, line } = openLine(request);
    const { id, product, quantity, price } = line;
    const tax = 1 + line.taxRate / 100;
    const amount = amountOf(line);
    const entry = (dbname: string, title: string, value: number) =>
      field.money(dbname, title, round(value), computes(dbname));
    return {
      title: '明细编辑',
      value: id,
      groups: [
        field.group('product', '产品信息', [
          field.text('title', '产品名称', product.title, readonly),
          field.text('contract', '合同编号', line.contract, readonly),
          field.number('num1', '数量', quantity, { ...required, ...computes('num1'), unit: product.unit }),
          entry('price1', '含税单价', price),
          entry('InitPrice', '未税单价', price / tax),
          field.number('taxRate', '税率(%)', line.taxRate, computes('taxRate')),
          entry('money1', '含税总额', amount),
          entry('InitMoney', '未税金额', amount / tax),
          field.money('taxValue', '税额', round(amount - amount / tax), readonly),
          field.hidden('formsign', lines.sign),
        ]),
      ],
    };
  },
  held: openLine,
  save(request, { lines, line }) {
    const [quantity, price] = [request.number('num1'), request.number('price1')];
    checkReturn(request.company, { ...line, quantity });
    if (!(price >= 0)) refuse('单价不正确');
    lines.put({ ...line, quantity, price, taxRate: request.number('taxRate') });
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

// The list. The client knows its columns by their places.

const returnList = listPage<Return>({
  title: '销售退货',
  rows: ({ company }) => returns(company).toReversed(),
  search: ({ code, customer }) => [code, customer.title],
  columns: placed<Return>({
    0: { dbname: 'company', caption: '客户', value: ({ customer }) => customer.title },
    2: { dbname: 'thid', caption: '退货编号', value: ({ code }) => code },
    3: { dbname: 'date1', caption: '退货日期', value: ({ date }) => date },
    4: {
      dbname: 'money1',
      caption: '退货金额',
      value: ({ lines }) => `￥${sum(lines, amountOf).toFixed(places.money)}`,
    },
    5: { dbname: 'state', caption: '状态', value: ({ state }) => state },
    7: {
      dbname: 'approve',
      caption: '',
      value: ({ state }) => (state === '待审批' ? '审批' : ''),
      button: 'Approve.ashx?ord={@ord}',
    },
    8: { dbname: 'ord', value: ({ id }) => id },
  }),
  link: 'Content.ashx?ord={@ord}',
  tools: [addButton('ContractthBill.ashx')],
});

const returnIn = (request: PageRequest) =>
  request.named(returns(request.company)) ?? refuse('该退货单已被删除');

/** What comes back is to be stocked in. */
const approve: Page = (request): PageDocument => {
  const { company } = request;
  const one = returnIn(request);
  if (one.state !== '待审批') refuse('该记录已处理');
  one.state = '审批通过';
  const goods = one.lines.map(({ product, quantity }) => ({ product, quantity }));
  applyFor(company, company.warehouses[0]!, goods);
  return run(request, call('ui.toast', '审批成功'), call('app.RefreshPage'));
};

const returnDetails: Page = (request) => {
  const { id, code, customer, date, state, remark, lines } = returnIn(request);
  return form(request, {
    title: '退货详情',
    uistate: 'details',
    value: id,
    groups: [
      field.group('base', '基本信息', [
        field.text('thid', '退货编号', code),
        field.text('company', '客户', customer.title),
        field.text('date1', '退货日期', date),
        field.text('state', '状态', state),
        field.money('money1', '退货金额', sum(lines, amountOf)),
        field.text('intro', '备注', remark),
      ]),
      field.group('lines', '退货明细', [listToRead('thlist', columns, lines)]),
    ],
  });
};

const folder = 'sysn/view/sales/contractth/';

export const pages: Pages = {
  [`${folder}ContractthBill.ashx`]: returnForm,
  [`${folder}ContractthMxEdit.ashx`]: linePage,
  [`${folder}List.ashx`]: returnList,
  [`${folder}Content.ashx`]: returnDetails,
  [`${folder}Approve.ashx`]: approve,
};

export const entries: Entry[] = [
  {
    title: '销售退货',
    ico: 'returned',
    url: `${folder}List.ashx`,
    count: (company) => returns(company).length,
    unit: '单',
  },
];

export const english = {
  退货明细: 'Lines of the return',
  退货编号: 'Return number',
  退货日期: 'Returned on',
  退货金额: 'Amount returned',
  退货详情: 'Return',
  销售退货: 'Returns',
  该退货单已被删除: 'This return has been deleted',
};

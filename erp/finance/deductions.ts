/**
 * What can be offset against a payment of a customer: what it has paid ahead, and what the company owes it. The first step
 * of confirming a payment offers both.
 */
import type { PageDocument } from '../../src/shell/page-document.ts';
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
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

/**
 * Advances and payables have the same shape, so one page maker can offer either.
 */
interface Deductible {
  /**
   * Ten times the customer's id plus the place among its documents: customer 7 has 70, 71 and so
   * on. payableList reads the place back as id % 10, so ten documents per customer are the limit.
   */
  id: number;
  code: string;
  customer: Partner;
  amount: number;
  /** What no payment has drawn on. */
  left: number;
  date: string;
}

const root = 'sysn/uview/finace/Pages/MobilePhone/Payback/';

/** Each customer has a few. */
const create = (code: string, amounts: number[]) =>
  records(({ customers }): Deductible[] =>
    customers.flatMap((customer) =>
      amounts.map((amount, place) => ({
        id: customer.id * 10 + place,
        code: `${code}-${customer.id}-0${place + 1}`,
        customer,
        amount,
        left: amount,
        date: day(-place * 9 - 4),
      })),
    ),
  );

export const advances = create('YSK', [3000, 1250.5, 800]);
/**
 * Four for each customer, matching the four entries of classes; a fifth amount would have no
 * class.
 */
export const payables = create('YFK', [960, 2400.8, 150, 75]);

const money = { uitype: 'moneybox', dbtype: 'money', numbit: places.money };

/** Texts below the fields of some lines; nothing when all is well. */
export function complain(
  request: PageRequest,
  list: string,
  column: string,
  texts: string[],
): PageDocument | undefined {
  // Places and texts leave out the same empty entries, so they stay in step: ['', 'a', '', 'b']
  // gives 1,3 and a|@@|b. Without any text the caller gets undefined and can go on.
  const rows = texts.flatMap((text, place) => (text ? [place] : []));
  const told = texts.filter(Boolean).join('|@@|');
  return rows.length
    ? run(request, call('window.ListView.SVR_ShowCellsVerifyInfo', list, rows.join(), column, told))
    : undefined;
}

interface Offer {
  title: string;
  /** The client knows these lists by their names, and the amounts that are entered there. */
  list: 'Bankin2' | 'bankout2';
  /**
   * One name in three roles: the column in which amounts are entered, the term of the formula that
   * adds them up, and the key under which save finds them in the posted rows.
   */
  entry: 'AdvancesRecMoney1' | 'CashBalanceMoney1';
  documents: typeof advances;
  columns: DetailColumn<Deductible>[];
  /** The fields of the payment: what was deducted, and from which documents. */
  amount: string;
  chosen: string;
}

/** What was deducted before, as its field keeps it: "12:300.00,13:20.00". */
const readChoice = (text: string) =>
  new Map(text.split(',').map((one) => one.split(':') as [string, string]));

/**
 * Makes a page that opens with what the payer can offset and, on saving, hands the choice back to
 * the fields of the payment. The documents stay as they are: left isn't lowered here.
 */
function offerPage({ title, list, entry, documents, columns, amount, chosen }: Offer): Page {
  const linesIn = (request: PageRequest) => {
    const payer = request.named(request.company.customers, 'Company') ?? refuse('请选择付款方');
    // Both open and save come through here, so the limits at saving are those of the records at
    // that moment, not those shown when the page was opened.
    return documents(request.company).filter(({ customer, left }) => customer.id === payer.id && left > 0);
  };
  return formPage({
    open(request) {
      // An earlier choice comes back in the address and fills its lines again; a document that
      // isn't in it starts blank.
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
      // A document that isn't among the payer's open ones counts as having 0 left, so any amount
      // above 0 is too much for it, also when it belongs to another customer.
      const isTooMuch = ({ id, used }: (typeof rows)[0]) =>
        used > (known.find((one) => one.id === id)?.left ?? 0);
      // One text per row, empty for a good one, since complain finds the rows by their places.
      const excess = rows.map((row) => (isTooMuch(row) ? '抵扣金额不能超过可抵扣金额' : ''));
      const complaint = complain(request, list, entry, excess);
      if (complaint) return complaint;
      // Blank, zero and negative amounts drop out here, as does what isn't a number.
      const taken = rows.filter(({ used }) => used > 0);
      // 300 from document 70 and 20.5 from 71 give 320.50 and 70:300.00,71:20.50, the form that
      // readChoice takes apart when the page is opened again.
      const values = {
        [amount]: sumOf(...taken.map(({ used }) => used)).toFixed(places.money),
        [chosen]: taken.map(({ id, used }) => `${id}:${used.toFixed(places.money)}`).join(),
      };
      return run(request, call('window.UpdateFieldValue', values));
    },
  });
}

const rest = info<Deductible>('Left', '可抵扣金额', ({ left }) => left.toFixed(places.money), readonly);

const advanceList = offerPage({
  title: '预收款',
  list: 'Bankin2',
  entry: 'AdvancesRecMoney1',
  documents: advances,
  columns: [info('Code', '预收编号', ({ code }) => code), info('Date', '收款日期', ({ date }) => date), rest],
  amount: 'AdvancesRecMoney1',
  chosen: 'AdvancesRecSaveInfo',
});

/** The classes of documents from which payables come: purchases, and work that others do. */
const classes = [0, 0, 5, 4];

/**
 * The carried columns depend on the place of a document: for customer 7, 70 gets an address, 71 an
 * ExchangeGoodsID of 1, 72 class 5 and 73 class 4.
 */
const payableList = offerPage({
  title: '应付款',
  list: 'bankout2',
  entry: 'CashBalanceMoney1',
  documents: payables,
  columns: [
    info('CaigouTitle', '主题', ({ code }) => code),
    carried('Cls', ({ id }) => classes[id % 10]),
    carried('ExchangeGoodsID', ({ id }) => Number(id % 10 === 1)),
    carried('cgUrl', ({ id }) => (id % 10 ? '' : '/../sysn/view/store/caigou/CaiGouDetails.ashx?ord=270')),
    rest,
  ],
  amount: 'PayOutMoney1',
  chosen: 'PayOutMoney1Save',
});

/**
 * Lists the advances of all customers, whatever is left of them.
 */
const prepaid = listPage<Deductible>({
  title: '预收款列表',
  rows: ({ company }) => advances(company),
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
      request.named(advances(request.company)) ?? refuse('该记录已被删除');
    return recordToRead('预收款详情', id, [
      field.text('Code', '预收编号', code),
      field.text('Customer', '付款方', customer.title),
      field.text('Money1', '收款金额', `￥ ${amount.toFixed(places.money)}`),
      field.text('Date', '收款日期', date),
    ]);
  },
});

export const pages: Pages = {
  [`${root}PaybackSure/MobilePayBackSureAdvanceList.ashx`]: advanceList,
  [`${root}PaybackSure/MobilePayBackSurePayoutList.ashx`]: payableList,
  [`${root}PrePayback/MobilePayBackSureList.ashx`]: prepaid,
  [`${root}PrePayback/Advance.ashx`]: advance,
};

/**
 * The two offers have no entry here; they refuse to open without a payer in the request.
 */
export const entries: Entry[] = [
  { title: '预收款列表', ico: 'receiving', url: `${root}PrePayback/MobilePayBackSureList.ashx` },
];

/**
 * Titles such as 预收款明细 are put together in offerPage from the title and 明细, so a search for the
 * whole text misses where it is used.
 */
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

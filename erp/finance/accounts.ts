/** The money on the company's accounts, and what has moved it. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { sumOf } from '../company/receivables.ts';
import { places } from '../framework/answers.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';

interface Account {
  id: number;
  title: string;
  moves: Move[];
}

interface Move {
  id: number;
  partner: string;
  /** Less than 0 for what was paid. */
  amount: number;
  date: string;
}

/** Where money lies. Some keep a charge of what comes in. */
export const accountKinds = [
  { id: 1, title: '建设银行基本户', isCharged: false },
  { id: 2, title: '招商银行一般户', isCharged: false },
  { id: 3, title: '在线支付平台', isCharged: true },
  { id: 4, title: '库存现金', isCharged: false },
];

const folder = 'sysa/mobilephone/financeManage/';

const amounts = [18600, -4200.5, 9300, -1260, 32000.8, -15800];

const accounts = records(({ customers, suppliers }: Company): Account[] =>
  accountKinds.map(({ id, title }, account) => ({
    id,
    title,
    moves: Array.from({ length: Math.max(6, 30 - account * 12) }, (_, place) => {
      const amount = amounts[(place + account) % amounts.length]!;
      const partners = amount > 0 ? customers : suppliers;
      const partner = partners[(place * 3 + account) % partners.length]!.title;
      return { id: account * 100 + place + 1, partner, amount, date: day(-place * 2 - account) };
    }),
  })),
);

/** A customer has paid. */
export function receive(company: Company, account: number, payer: Partner, amount: number): void {
  const { moves } = accounts(company).find(({ id }) => id === account) ?? refuse('请选择收款账户');
  moves.unshift({ id: company.nextId(), partner: payer.title, amount, date: day(0) });
}

const written = (amount: number) => amount.toFixed(places.money);
const balance = ({ moves }: Account) => `￥ ${written(sumOf(...moves.map(({ amount }) => amount)))}`;
const kindOf = ({ amount }: Move) => (amount > 0 ? '收款' : '付款');

const accountIn = (request: PageRequest) =>
  request.named(accounts(request.company), 'account') ?? refuse('该记录已被删除');

const balances = tablePage<Account>({
  title: '现金银行',
  id: 'sysamobilephonefinanceManagebanklist_list',
  rows: ({ company }) => accounts(company),
  search: ({ title }) => [title],
  cells: (account) => ({
    title: account.title,
    bzStr: '人民币',
    money1: balance(account),
    date: account.moves[0]!.date,
    ord: account.id,
  }),
  link: 'bankaddlist.asp?account={@ord}',
  fields: [{ text: '{@title}' }, { text: '{@money1}' }, { text: '{@bzStr}' }, { text: '{@date}' }],
});

const moves = tablePage<Move>({
  title: '账户明细',
  id: 'sysamobilephonefinanceManagebankadd_list',
  rows: (request) => accountIn(request).moves,
  text: (request) => `${accountIn(request).title}  ${balance(accountIn(request))}`,
  search: ({ partner }) => [partner],
  filters: [
    { dbname: 'date', title: '日期', value: ({ date }) => date, range: 'dates' },
    { dbname: 'kind', title: '类型', value: kindOf, options: ['收款', '付款'].map((n) => ({ n, v: n })) },
  ],
  cells: (move) => ({
    date: move.date,
    partner: move.partner,
    kind: kindOf(move),
    amount: written(move.amount),
    opens: '_url',
    ord: move.id,
  }),
  link: 'mobilephone/financeManage/move.asp?ord={@ord}',
  power: 'opens',
  fields: [{ text: '{@date}' }, { text: '{@partner}' }, { text: '{@kind}' }, { text: '{@amount}' }],
});

const details = formPage({
  open(request) {
    const all = accounts(request.company).flatMap(({ moves }) => moves);
    const move = request.named(all) ?? refuse('该记录已被删除');
    return recordToRead('账户明细', move.id, [
      field.text('partner', '往来单位', move.partner),
      field.text('kind', '类型', kindOf(move)),
      field.text('amount', '金额', `￥ ${written(move.amount)}`),
      field.text('date', '日期', move.date),
    ]);
  },
});

export const pages: Pages = {
  [`${folder}banklist.asp`]: balances,
  [`${folder}bankaddlist.asp`]: moves,
  [`${folder}move.asp`]: details,
};

export const entries: Entry[] = [{ title: '现金银行', ico: 'finance', url: `${folder}banklist.asp` }];

export const english = {
  现金银行: 'Cash and banks',
  账户明细: 'Account',
  账户余额: 'Balance',
  往来单位: 'Partner',
  库存现金: 'Cash',
  建设银行基本户: 'Construction Bank',
  招商银行一般户: 'Merchants Bank',
  在线支付平台: 'Online payment',
  请选择收款账户: 'Please select the account',
};

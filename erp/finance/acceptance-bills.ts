/** The acceptance bills with which customers pay. The first step of confirming a payment offers those of its payer. */
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import { sumOf } from '../company/receivables.ts';
import { call, places } from '../framework/answers.ts';
import { readonly } from '../framework/fields.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type List, listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';

interface AcceptanceBill {
  id: number;
  code: string;
  payer: Partner;
  amount: number;
  /** Nothing once a payment has drawn on the bill. */
  left: number;
  due: string;
}

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/';
const CHOOSE = 'ChooseBills';

/** Each customer has paid with as many. */
const COUNT = 24;

export const bills = records(({ customers }): AcceptanceBill[] =>
  customers.flatMap((payer) =>
    Array.from({ length: COUNT }, (_, place) => {
      const amount = sumOf([1200, 850.5, 3000.1, 99.2][place % 4]! * (1 + (place % 3)));
      return {
        id: payer.id * 100 + place,
        code: `PJB-${payer.id}-${String(place + 1).padStart(2, '0')}`,
        payer,
        amount,
        left: amount,
        due: day(30 + place * 5),
      };
    }),
  ),
);

const openBills = ({ company, query }: PageRequest): AcceptanceBill[] =>
  bills(company).filter(({ payer, left }) => payer.id === Number(query.get('Company')) && left > 0);

const list: List<AcceptanceBill> = {
  title: '承兑汇票',
  rows: openBills,
  search: ({ code }) => [code],
  columns: [
    {
      dbname: 'code',
      caption: '票据包号',
      value: ({ id, code, payer }) =>
        `<a onclick="app.OpenUrl('AcceptanceBill.ashx?Company=${payer.id}&ord=${id}')">${code}</a>`,
    },
    { dbname: 'duedate', caption: '汇票到期日', value: ({ due }) => due },
    { dbname: 'money1', caption: '收票金额', value: ({ amount }) => amount, more: { fronttext: '￥' } },
    { dbname: 'id', value: ({ id }) => id },
    {
      dbname: 'extBtn',
      value: ({ id, payer }) =>
        `../../../../../../../${folder}MobilePayBackSureAcceptanceList.ashx?Company=${payer.id}&id=${id}&__msgid=${CHOOSE}`,
    },
  ],
  sort: ['duedate', 'money1'],
};
const offer = listPage(list);

/** Takes the ticked bills into the payment's form. */
function choose(request: PageRequest): string {
  const ids = (request.query.get('id') ?? '').split(',').map(Number);
  const chosen = openBills(request).filter(({ id }) => ids.includes(id));
  if (!chosen.length) refuse('请选择承兑汇票');
  const values = {
    BABalanceMoney1: sumOf(...chosen.map(({ amount }) => amount)).toFixed(places.money),
    BABalanceSaveInfo: chosen.map(({ id, amount }) => `${id}:${amount}`).join(),
  };
  return call('window.BABalance', JSON.stringify(values));
}

const details = formPage({
  open(request) {
    const bill = request.named(bills(request.company)) ?? refuse('该汇票不存在');
    return {
      title: '承兑汇票详情',
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '票据包号', bill.code, readonly),
          field.text('payer', '付款方', bill.payer.title, readonly),
          field.money('money1', '收票金额', bill.amount, readonly),
          field.text('duedate', '汇票到期日', bill.due, readonly),
        ]),
      ],
    };
  },
});

export const pages: Pages = {
  [`${folder}MobilePayBackSureAcceptanceList.ashx`]: (request) =>
    request.command === CHOOSE ? choose(request) : offer(request),
  [`${folder}AcceptanceBill.ashx`]: details,
};

export const english = {
  承兑汇票详情: 'Acceptance bill details',
  票据包号: 'Bill package',
  汇票到期日: 'Due on',
  收票金额: 'Amount of the bill',
  请选择承兑汇票: 'Please select acceptance bills',
  该汇票不存在: 'There is no such bill',
};

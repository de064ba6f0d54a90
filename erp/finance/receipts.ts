/**
 * What customers have paid. `MobilePayBackSureAddFirst.ashx` below the folder of these pages confirms a payment: how it
 * came in, then which instalments it settles. `MobilePayBackSureBatchAdd.ashx` confirms several at once. Both take
 * instalments from the address.
 */
import { randomUUID } from 'node:crypto';
import type { CallbackRecord, Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { Partner } from '../company/partners.ts';
import type { Product } from '../company/products.ts';
import { openAmount, type Receivable, sumOf } from '../company/receivables.ts';
import { call, changes, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  formSign,
  info,
  input,
  openedForm,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { bills } from './acceptance-bills.ts';
import { accountKinds, receive } from './accounts.ts';
import { advances, complain, payables } from './deductions.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/';

/** The instalments that the address names, or else all that the first customer has to pay. */
function instalments({ query, company }: PageRequest): Receivable[] {
  const open = company.receivables.filter((one) => openAmount(one) > 0);
  const ids = query.get('paybackIds')?.split(',').map(Number);
  const [first] = open;
  const named = open.filter(({ id, contract }) =>
    ids ? ids.includes(id) : contract.customer === first?.contract.customer,
  );
  return named.length ? named : refuse('没有待收款的计划');
}

const money = { uitype: 'moneybox', dbtype: 'money', numbit: places.money };
const labelled = (dbname: string, uitype: string): DetailColumn<unknown> => ({
  header: { dbname, uitype, display: 'editable', visible: true, nshow: true, cansave: 1 },
  cell: () => '',
  shown: true,
});
const accountColumn = input<unknown>('Bank', '收款账户', () => '', {
  uitype: 'selectbox',
  source: { options: field.options(accountKinds) },
  ...required,
  ...tells('BankChange'),
});
/** Known to the card, which doesn't show it. */
const chargeColumn = input<unknown>('IsOpenCharge', '', () => 0, { visible: false });

/** Another account may keep a charge. */
const chooseAccount =
  (list: string, charge: string) =>
  (request: PageRequest): PageDocument => {
    const cells = request.json<unknown[]>('__currrowdata') ?? [];
    const chosen = Number(cells[request.number('__cellindex')]);
    const isCharged = accountKinds.some(({ id, isCharged }) => id === chosen && isCharged);
    return run(
      request,
      call(
        'window.ListView.SVR_UpdateCellsValue',
        list,
        request.number('__rowindex'),
        'IsOpenCharge',
        Number(isCharged),
      ),
      call('window.updateBankVisible', charge, String(isCharged)),
    );
  };

// How the payment came in

const ACCOUNTS = 'DirectMoneyGroupList';
const DIRECT = '1';

/** What a payment consists of beside money on accounts: documents to choose from, and the amount that comes of them. */
const offsets = [
  {
    kind: '2',
    button: 'BABalanceDetail',
    title: '承兑汇票',
    amount: 'BABalanceMoney1',
    chosen: 'BABalanceSaveInfo',
    documents: bills,
  },
  {
    kind: '3',
    button: 'AdvancesRecDetail',
    title: '预收款',
    amount: 'AdvancesRecMoney1',
    chosen: 'AdvancesRecSaveInfo',
    documents: advances,
  },
  {
    kind: '4',
    button: 'PayOutDetail',
    title: '应付款',
    amount: 'PayOutMoney1',
    chosen: 'PayOutMoney1Save',
    documents: payables,
  },
];
const kinds = ['直接收款', ...offsets.map(({ title }) => title)];

const accountColumns: DetailColumn<{ amount: number }>[] = [
  { ...labelled('Account', 'none'), cell: () => '账户1' },
  accountColumn,
  input('DirectMoney', '收款金额', ({ amount }) => amount, { ...money, ...tells('MoneyChange') }),
  input('ServerMoney', '手续费', () => '', {
    ...money,
    dynattributes: [{ n: 'visible', v: '@IsOpenCharge==1' }],
  }),
  chargeColumn,
  carried('Bz', () => 1),
];

interface Payment {
  plans: Receivable[];
  date: string;
  /** When the rest is to come. */
  next?: string;
  received: number;
  /** What has come in on accounts, without their charges. */
  paid: { account: number; amount: number }[];
  /** How much of which documents it consists of. */
  drawn: { document: { left: number }; amount: number }[];
}

const payerOf = (plans: Receivable[]): Partner => {
  const [payer, other] = new Set(plans.map(({ contract }) => contract.customer));
  return other ? refuse('只能合并同一客户的收款') : payer!;
};

/** What has come in, by the kinds of payment that are ticked. */
function receivedIn(request: PageRequest, ticked: string[]): number {
  const rows = ticked.includes(DIRECT) ? readList(request.text(ACCOUNTS)) : [];
  const offset = offsets.filter(({ kind }) => ticked.includes(kind));
  return sumOf(
    ...rows.map(({ DirectMoney }) => Number(DirectMoney ?? 0)),
    ...offset.map(({ amount }) => request.number(amount)),
  );
}

/** The form names documents as in "12:300.00,13:20.00". */
const drawnIn = (request: PageRequest, ticked: string[]): Payment['drawn'] =>
  offsets
    .filter(({ kind }) => ticked.includes(kind))
    .flatMap(({ chosen, documents }) =>
      Array.from(request.text(chosen).matchAll(/(\d+):([\d.]+)/g), ([, id, amount]) => ({
        document: documents(request.company).find((one) => one.id === Number(id)) ?? refuse('该记录已被删除'),
        amount: Number(amount),
      })),
    );

function firstGroups(request: PageRequest, ticked: string[], received?: number): Group[] {
  const plans = instalments(request);
  const payer = payerOf(plans);
  const due = sumOf(...plans.map(openAmount));
  const left = sumOf(due, -(received ?? due));
  const isLeft = { visible: left > 0, nshow: left > 0 };
  const lines = detailList(ACCOUNTS, '收款账户', accountColumns, new OpenLines('', [{ id: 1, amount: due }]));
  const isDirect = ticked.includes(DIRECT);
  return [
    field.group('base', '收款信息', [
      field.text('CompanyName', '付款方', payer.title, readonly),
      field.date('Date1', '收款日期', day(0), required),
      field.money('Money1', '应收总额', due, readonly),
      field.money('ShouldMoney', '本次收款', received ?? due, readonly),
      field.money('SurplusMoney', '剩余应收', Math.max(left, 0), { ...readonly, ...isLeft }),
      field.date('NextDate', '下次收款日期', day(30), isLeft),
      field.hidden('Company', payer.id),
      field.hidden('PaybackIds', plans.map(({ id }) => id).join()),
      field.hidden('Bz', 1),
    ]),
    field.group('means', '收款方式', [
      field.field('checkboxs', 'PaybackType', '收款方式', ticked.join(), {
        source: { options: field.choices(kinds) },
        ...tells('PaybackTypeChangeCallBack'),
      }),
    ]),
    { ...field.group('accounts', '收款账户明细', [{ ...lines, nshow: isDirect }]), visible: isDirect },
    ...offsets.map(({ kind, button, title, amount, chosen }) => ({
      ...field.group(button, title, [
        field.field('none', button, title, `选择${title}`),
        field.money(amount, '抵扣金额', request.text(amount) || 0, { ...readonly, ...tells('MoneyChange') }),
        field.hidden(chosen, request.text(chosen)),
      ]),
      visible: ticked.includes(kind),
    })),
  ];
}

/** Tells what has come in by now. Who ticks the accounts again gets one, for what is still missing. */
function changePayment(request: PageRequest): CallbackRecord {
  const ticked = request.text('PaybackType').split(',').filter(Boolean);
  const isDirect = ticked.includes(DIRECT);
  const isNew = isDirect && !readList(request.text(ACCOUNTS)).length;
  const received = receivedIn(request, ticked);
  const due = sumOf(...instalments(request).map(openAmount));
  const total = isNew ? Math.max(due, received) : received;
  const rest = sumOf(total, -received);
  const script = [
    call('window.ShowDirectMoneyGroup', String(Number(isDirect))),
    ...(isNew ? [call('window.ListView.SVR_UpdateCellsValue', ACCOUNTS, 0, 'DirectMoney', rest)] : []),
  ];
  return {
    ...changes(firstGroups(request, ticked, total), ['ShouldMoney', 'SurplusMoney']),
    ...(request.event === 'PaybackTypeChangeCallBack' && { scripttext: script.join(';') }),
  };
}

const first = formPage({
  open: (request) => ({
    title: '收款确认',
    groups: firstGroups(request, [DIRECT]),
    tools: [saveButton('下一步')],
  }),
  changed: changePayment,
  cellChanged: chooseAccount(ACCOUNTS, 'ServerMoney'),
  save(request) {
    const ticked = request.text('PaybackType').split(',').filter(Boolean);
    const rows = ticked.includes(DIRECT) ? readList(request.text(ACCOUNTS)) : [];
    const missing = rows.map(({ DirectMoney }) => (Number(DirectMoney) > 0 ? '' : '收款金额必须大于0'));
    const complaint = complain(request, ACCOUNTS, 'DirectMoney', missing);
    if (complaint) return complaint;
    const received = receivedIn(request, ticked);
    const plans = instalments(request);
    if (!(received > 0)) refuse('请填写收款金额');
    if (received > sumOf(...plans.map(openAmount))) refuse('收款金额不能超过应收总额');
    const sign = randomUUID();
    const paid = rows.map(({ Bank, DirectMoney, ServerMoney }) => ({
      account: Number(Bank),
      amount: sumOf(Number(DirectMoney), -Number(ServerMoney ?? 0)),
    }));
    const isLeft = received < sumOf(...plans.map(openAmount));
    const payment: Payment = {
      plans,
      received,
      paid,
      date: request.text('Date1'),
      next: isLeft ? request.text('NextDate') : undefined,
      drawn: drawnIn(request, ticked),
    };
    request.session.forms.set(sign, payment);
    return run(request, call('ui.Redirect', `${folder}MobilePayBackSureAddSecond.ashx?sign=${sign}`));
  },
});

// Which instalments it settles

const PLANS = 'payBackSureList';

interface Part {
  id: number;
  plan: Receivable;
  received: number;
  next?: string;
}

const leftOf = ({ plan, received }: Part): number => sumOf(openAmount(plan), -received);

const planColumns: DetailColumn<Part>[] = [
  { ...labelled('@indexcol', 'lvwindexcol'), cell: () => '' },
  carried('id', ({ id }) => id),
  info('Contract', '合同编号', ({ plan }) => plan.contract.code),
  info('Money1', '应收金额', ({ plan }) => openAmount(plan), money),
  input('PayMoney', '本次收款', ({ received }) => received, { ...money, ...tells('PayMoneyChange') }),
  input('SurplusMoney', '剩余应收', leftOf, money),
  input('SecondNextDate', '下次收款日期', ({ plan, next }) => next || plan.due, {
    uitype: 'datebox',
    type: 'date',
    ...required,
  }),
  input('ProductDetail', '产品明细', ({ plan }) => `contract=${plan.contract.id}`, { uitype: 'none' }),
];

/** What has come in goes to the oldest instalments first. */
function share({ plans, received, next }: Payment): Part[] {
  let rest = received;
  return plans.map((plan) => {
    const part = Math.min(rest, openAmount(plan));
    rest = sumOf(rest, -part);
    return { id: plan.id, plan, received: part, next };
  });
}

const signOf = (request: PageRequest) => request.query.get('sign') ?? formSign(request);
const paymentOf = (request: PageRequest) => openedForm<Payment>(request, signOf(request));

function settle(plan: Receivable, amount: number, next: string): void {
  plan.received = sumOf(plan.received, amount);
  if (openAmount(plan) > 0) plan.due = next;
}

const second = formPage({
  open(request) {
    const payment = paymentOf(request);
    const parts = share(payment);
    const list = detailList(PLANS, '计划收款明细', planColumns, new OpenLines('', parts));
    list.listview!.rows.forEach((row, place) => (row[0] = `${inMarkup(request, '计划')}${place + 1}`));
    return {
      title: '收款确认',
      groups: [
        field.group('base', '收款信息', [
          field.text('CompanyName', '', payerOf(payment.plans).title, { fronttext: '付款方：' }),
          field.text('Date1', '收款日期', payment.date),
          field.text('Received', '本次收款', payment.received.toFixed(places.money)),
        ]),
        field.group('lines', '计划收款明细', [list]),
      ],
      tools: [saveButton('确认收款')],
    };
  },
  held: paymentOf,
  cellChanged(request, { plans }) {
    const cells = request.json<string[]>('__currrowdata') ?? [];
    const plan = plans.find(({ id }) => id === Number(cells[1])) ?? refuse('没有待收款的计划');
    const received = Number(cells[request.number('__cellindex')]);
    const left = leftOf({ id: plan.id, plan, received });
    if (left < 0) refuse('收款金额不能超过应收金额');
    const shows = (column: string) => call('window.updateBankVisible', column, String(left > 0));
    return {
      newdatas: [{ rowindex: 0, celldbname: 'SurplusMoney', newvalue: left.toFixed(places.money) }],
      scripttext: [shows('SurplusMoney'), shows('SecondNextDate')].join(';'),
    };
  },
  save(request, { plans, received, paid, drawn }) {
    const rows = readList(request.text(PLANS));
    const parts = rows.map((row) => ({
      plan: plans.find(({ id }) => id === Number(row.id)) ?? refuse('没有待收款的计划'),
      amount: Number(row.PayMoney),
      next: row.SecondNextDate ?? '',
    }));
    const excess = parts.map(({ plan, amount }) =>
      amount > openAmount(plan) ? '收款金额不能超过应收金额' : '',
    );
    const complaint = complain(request, PLANS, 'PayMoney', excess);
    if (complaint) return complaint;
    if (sumOf(...parts.map(({ amount }) => amount)) !== received) refuse('各计划的收款之和必须等于本次收款');
    if (drawn.some(({ document, amount }) => amount > document.left)) refuse('抵扣金额不能超过可抵扣金额');
    for (const { account, amount } of paid) receive(request.company, account, payerOf(plans), amount);
    for (const { document, amount } of drawn) document.left = sumOf(document.left, -amount);
    for (const { plan, amount, next } of parts) settle(plan, amount, next);
    // A payment whose answer was lost isn't confirmed a second time.
    request.session.forms.delete(signOf(request));
    return run(
      request,
      call('ui.toast', '收款确认成功'),
      call('app.sendMessage', 'closeCurrentUrl'),
      call('app.RefreshPage'),
      call('ui.close'),
    );
  },
});

// Several payments at once

const batchColumns: DetailColumn<Part>[] = [
  labelled('@indexcol', 'lvwindexcol'),
  carried('id', ({ id }) => id),
  info('Company', '付款方', ({ plan }) => plan.contract.customer.title),
  info('Contract', '合同编号', ({ plan }) => plan.contract.code),
  info('Money1', '收款金额', ({ received }) => received, money),
  accountColumn,
  input('SMoney', '手续费', () => '', money),
  chargeColumn,
];

const batch = formPage({
  open(request) {
    const parts = instalments(request).map((plan) => ({ id: plan.id, plan, received: openAmount(plan) }));
    const list = detailList(PLANS, '计划收款明细', batchColumns, new OpenLines('', parts));
    return {
      title: '批量收款',
      groups: [
        field.group('base', '收款信息', [field.date('Date1', '收款日期', day(0), required)]),
        field.group('lines', '计划收款明细', [list]),
      ],
      tools: [saveButton('确认收款')],
    };
  },
  cellChanged: chooseAccount(PLANS, 'SMoney'),
  save(request) {
    const { company } = request;
    const plans = instalments(request);
    for (const { id, Bank, SMoney } of readList(request.text(PLANS))) {
      const plan = plans.find((one) => one.id === Number(id)) ?? refuse('没有待收款的计划');
      const amount = openAmount(plan);
      receive(company, Number(Bank), plan.contract.customer, sumOf(amount, -Number(SMoney ?? 0)));
      settle(plan, amount, plan.due);
    }
    return '收款确认成功';
  },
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
  [`${folder}MobilePayBackSureBatchAdd.ashx`]: batch,
  [`${folder}MobilePayBackSureProductList.ashx`]: products,
};

export const entries: Entry[] = [
  { title: '收款确认', ico: 'stocktaking', url: `${folder}MobilePayBackSureAddFirst.ashx` },
  { title: '批量收款', ico: 'task', url: `${folder}MobilePayBackSureBatchAdd.ashx` },
];

export const english = {
  收款确认: 'Confirm a payment',
  批量收款: 'Several receipts',
  收款信息: 'Payment',
  付款方: 'Payer',
  收款日期: 'Day of payment',
  应收总额: 'Amount due',
  本次收款: 'Received',
  剩余应收: 'Still due',
  下次收款日期: 'Due on',
  收款方式: 'Means of payment',
  直接收款: 'On accounts',
  承兑汇票: 'Acceptance bills',
  预收款: 'Advance payments',
  应付款: 'Payables',
  选择承兑汇票: 'Which bills',
  选择预收款: 'Which advances',
  选择应付款: 'Which payables',
  账户: 'Account ',
  账户1: 'Account 1',
  计划: 'Instalment ',
  添加账户: 'Add an account',
  '收款未保存，确定离开吗？': 'The payment is not saved. Leave it?',
  收款账户: 'Account',
  收款账户明细: 'Accounts',
  收款金额: 'Amount received',
  手续费: 'Charge',
  抵扣金额: 'Amount offset',
  计划收款明细: 'Instalments',
  应收金额: 'Amount due',
  确认收款: 'Confirm',
  收款确认成功: 'Payment confirmed, successful',
  合同产品: 'Products of the contract',
  没有待收款的计划: 'Nothing is to be paid',
  只能合并同一客户的收款: 'Only payments of one customer go together',
  请填写收款金额: 'Enter what has come in',
  收款金额必须大于0: 'The amount must be above 0',
  收款金额不能超过应收总额: 'No more can come in than is due',
  收款金额不能超过应收金额: 'No more can come in than is due',
  各计划的收款之和必须等于本次收款: 'The instalments must come to what was received',
};

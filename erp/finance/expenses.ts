/**
 * A claim of an employee, in steps. They open with `/?open=` and these paths below
 * `sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/`: `BaseInfoAdd.ashx` says what it is about,
 * `DetailInfoAdd.ashx` is the claim with its lines, `PaySharing.ashx` shares its amounts out, and `Detail.ashx` approves
 * them.
 */
import type { Group, ToolButton } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day, month } from '../company/dates.ts';
import { call, changes, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { approve, approved } from './approval.ts';
import { fileExpense } from './expense-lists.ts';
import { claimInvoice, type Invoice, invoicesOf, openAmount, titleOfKind } from './invoices.ts';

interface Expense {
  /**
   * Above 0 for a noted line or one added by hand. A line opened from an invoice has the invoice's
   * id negated, so invoice 7 gives -7 and can't meet a number from `nextId`. 0 stands only in the
   * blank form and is replaced on saving.
   */
  id: number;
  /** Its class, counted from 1. */
  kind: number;
  /** The number of its invoice. */
  number: string;
  invoices: number;
  amount: number;
  date: string;
  remark: string;
}

interface Share {
  /**
   * Made from the class in `sharesOf`: twice the class, and one more for the second department.
   * Class 3 has 6 and 7, so ids don't meet across classes.
   */
  id: number;
  kind: number;
  department: string;
  amount: number;
}

/** Who is paid: an employee (0) or a supplier (1). */
interface Payment {
  /**
   * Also the place of the sample in `payments`, which `changed` of the claim form relies on.
   */
  kind: number;
  payee: string;
  account: string;
  bank: string;
}

/** The claim that a user has begun. */
interface Claim {
  code: string;
  title: string;
  date: string;
  /**
   * Deleting or saving a line puts a new array here instead of changing the old one, so read it
   * from the claim each time.
   */
  lines: Expense[];
  /**
   * Empty means not shared out yet, and `sharesOf` then fills it. Whatever changes the lines must
   * empty it again, as the amounts were made from the old lines.
   */
  shares: Share[];
  payment: Payment;
  /**
   * Only lines without an invoice behind their address draw from it. A refused save may use a
   * number up, which does no harm: ids must differ, not be without gaps.
   */
  nextId: number;
}

const folder = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

/**
 * A class is its place here plus 1, and lines and shares store that number. Add new ones at the
 * end, or stored classes change their meaning.
 */
const kinds = ['差旅费', '招待费', '办公费', '交通费'];
/**
 * Class 1 is 差旅费. Class 0, as in an empty line, looks at place -1 and gives an empty text.
 */
const kindName = (kind: number) => kinds[kind - 1] ?? '';

/**
 * The order matters: the entry at place 0 is of kind 0, the one at place 1 of kind 1.
 */
const payments: Payment[] = [
  { kind: 0, payee: '陶晓岚', account: '6222 0000 1234 5678', bank: '' },
  { kind: 1, payee: '梧溪五金工具厂', account: '3301 0000 8765 4321', bank: '' },
];

/**
 * A function, so that the date is that of the request and no two forms share one object.
 */
const emptyLine = (): Expense => ({
  id: 0,
  kind: 0,
  number: '',
  invoices: 1,
  amount: 0,
  date: day(0),
  remark: '',
});

/** What the user has noted by now. The next claim takes it. */
const noted = records((): Expense[] => [
  {
    id: 1,
    kind: 1,
    number: '',
    invoices: 2,
    amount: 1200.5,
    date: day(-9),
    remark: '拜访梧溪五金工具厂，往返高铁',
  },
  { id: 2, kind: 2, number: '', invoices: 1, amount: 300, date: day(-8), remark: '' },
]);

/**
 * Has effects beyond its result: it draws a number from the company, and `splice(0)` takes the
 * noted lines out of their list, so that a second claim doesn't get them again. Those lines have
 * the ids 1 and 2, which is why `nextId` starts at 3.
 */
const newClaim = (company: Company): Claim => ({
  code: `BX${day(0).replaceAll('-', '')}-${company.nextId()}`,
  title: `${month()}费用报销`,
  date: day(0),
  lines: noted(company).splice(0),
  shares: [],
  payment: payments[0]!,
  nextId: 3,
});

/**
 * Every step of the claim comes here for the one object kept in the session, so whichever page is
 * opened first begins the claim, and what one page changes the others see.
 */
function claimOf({ company, session: { forms } }: PageRequest): Claim {
  // Asked before building, because `newClaim` empties the noted lines. Built on each call, a claim
  // would lose its lines at the second one.
  if (!forms.has('claim')) forms.set('claim', newClaim(company));
  return forms.get('claim') as Claim;
}

// The claim

const lineColumns: DetailColumn<Expense>[] = [
  carried('id', ({ id }) => id),
  info('FeeType', '费用分类', ({ kind }) => kindName(kind)),
  info('InvoiceCount', '发票张数', ({ invoices }) => invoices),
  info('Intro', '备注', ({ date, remark }) => `${date} ${remark}`.trim()),
  info('FeeMoney', '报销金额', ({ amount }) => amount.toFixed(places.money)),
];

function paymentGroup({ kind, payee, account, bank }: Payment): Group {
  // The values are texts, as is `String(kind)` below; `request.number` turns the choice back into
  // a number.
  const options = [
    { n: '员工', v: '0' },
    { n: '供应商', v: '1' },
  ];
  // A change of `PayeeType` sends the event `PayeeTypeChange`, which `changed` of the claim form
  // answers with this group filled for the other kind.
  return field.group('PaybackInfo', '收款信息', [
    field.select('PayeeType', '收款方', String(kind), options, tells('PayeeTypeChange')),
    field.text('Payee', '收款人', payee, required),
    field.text('BankAccount', '收款账号', account, required),
    field.text('Bank', '开户行', bank),
  ]);
}

const linesGroup = ({ lines }: Claim): Group =>
  field.group('BxDetailGroup', '报销明细', [
    field.addingButtons('bx'),
    detailList('BxDetailList', '报销明细', lineColumns, new OpenLines('', lines)),
  ]);

/**
 * Number and subject can't be typed here; the subject is changed in `baseForm`. `isBaseEdit` goes
 * out as 0, and when it comes back as another number, `save` leads to that form instead of
 * submitting.
 */
const headGroup = ({ code, title }: Claim): Group =>
  field.group('base', '基本信息', [
    field.text('Bh', '报销编号', code, readonly),
    field.text('Title', '报销主题', title, readonly),
    field.money('Money', '报销金额', 0, { ...readonly, fronttext: '￥' }),
    field.number('Num', '发票张数', 0, readonly),
    field.hidden('isBaseEdit', 0),
  ]);

/**
 * Opening begins a claim if there is none, while the later requests get theirs from `held`, which
 * never begins one. So a claim sent twice is refused instead of being filed as a new, empty one.
 */
const claimForm = formPage({
  open(request) {
    const claim = claimOf(request);
    return {
      title: '费用报销添加',
      ord: 1,
      groups: [headGroup(claim), linesGroup(claim), paymentGroup(claim.payment)],
      tools: [
        { dbname: 'share', cmdkey: '_url', title: '费用分摊', url: 'PaySharing.ashx' },
        saveButton('提交'),
      ],
    };
  },
  // A claim whose answer was lost on the way isn't there any more when it is sent again.
  held: ({ session: { forms } }) => (forms.get('claim') as Claim | undefined) ?? refuse('该报销单已提交'),
  // Nothing is stored here. A new kind of payee only refills the fields, and `claim.payment` stays
  // as it was until `save`.
  changed(request, claim) {
    // With any other event only the lines are sent anew, so what is typed in the payment fields
    // isn't overwritten.
    if (request.event !== 'PayeeTypeChange') return { newbill: { groups: [linesGroup(claim)] } };
    // The two options are places in `payments`. A third kind of payee needs an entry there as
    // well.
    const payment = payments[request.number('PayeeType')]!;
    return changes([headGroup(claim), linesGroup(claim), paymentGroup(payment)], ['Payee', 'BankAccount']);
  },
  openLine: (request) => openLineOn(request, 'ListAdd.ashx'),
  // The key is the id of the line. It may be negative, for a line from an invoice. An id that
  // isn't found leaves the lines as they are.
  deleteLine(request, claim) {
    claim.lines = claim.lines.filter(({ id }) => id !== request.number('keyfieldvalue'));
    // The shares were made from the sums with the deleted line. Emptied, they are made afresh when
    // the sharing page is opened next.
    claim.shares = [];
  },
  save(request, claim) {
    // Kept before either way out, so that a payee already typed is still there when the user comes
    // back from the base data.
    claim.payment = {
      kind: request.number('PayeeType'),
      payee: request.text('Payee'),
      account: request.text('BankAccount'),
      bank: request.text('Bank'),
    };
    const closeFirst = call('app.sendMessage', 'closeFirstStep');
    // This way out comes before the checks: the subject can be changed while the claim has no
    // lines yet.
    if (request.number('isBaseEdit'))
      return run(request, closeFirst, call('ui.Redirect', 'BaseInfoAdd.ashx'));
    // Must stay above the filing, which reads the class of the first line.
    if (!claim.lines.length) refuse('请添加报销明细');
    // Runs before filing. If `claimInvoice` throws, nothing is filed and the claim stays in the
    // session.
    for (const { number, amount } of claim.lines) claimInvoice(request.company, number, amount);
    // The two noted lines give 1200.5 + 300 = 1500.5.
    const amount = claim.lines.reduce((sum, line) => sum + line.amount, 0);
    // One entry stands for the whole claim and has the class of its first line. With the noted
    // lines that is 差旅费, although the second is 招待费.
    fileExpense(request.company, 'claims', {
      title: claim.title,
      date: claim.date,
      kind: kindName(claim.lines[0]!.kind),
      amount,
    });
    // Only after filing. From here on `held` refuses the same claim, and the next opening begins a
    // new one.
    request.session.forms.delete('claim');
    return run(
      request,
      call('ui.toast', '提交成功'),
      // The invoices, too, are shown on other pages than the one before.
      call('app.RefreshPage'),
      closeFirst,
      call('ui.close'),
    );
  },
});

/** What the claim is about. The form stays open below the claim. */
const baseForm = formPage({
  // `claimOf` begins the claim when this is the first page opened, so the user may start here or
  // in the claim itself.
  open(request) {
    const { title, date } = claimOf(request);
    return {
      title: '报销基本信息',
      groups: [
        field.group('base', '基本信息', [
          field.text('Title', '报销主题', title, required),
          field.date('FeeDate', '报销日期', date, required),
        ]),
      ],
      tools: [saveButton('下一步')],
    };
  },
  save(request) {
    const title = request.text('Title') || refuse('请填写报销主题');
    // Written into the object in the session, so lines, shares and payment are kept.
    Object.assign(claimOf(request), { title, date: request.text('FeeDate') });
    return run(request, call('ui.Redirect', request.address(`${folder}DetailInfoAdd.ashx?ord=1`)));
  },
});

/** The invoices that were chosen become lines one after the other. */
function stepOf({ query, company }: PageRequest) {
  // Without `ids` the list is empty, no invoice is found, and the form is one for a line typed by
  // hand.
  const ids = query.get('ids')?.split(',') ?? [];
  // The order is that of the company's invoices, not that of `ids`, and unknown ids drop out.
  // `place` counts in this order, and the links below write the ids in it too.
  const chosen = invoicesOf(company).filter(({ id }) => ids.includes(String(id)));
  // A missing `place` becomes 0, the first of the chosen.
  const place = Number(query.get('place'));
  const invoice = chosen[place];
  const others = chosen.filter((one) => one !== invoice);
  const from = query.get('fromtype');
  // Gives undefined when there is no invoice at that place, which callers take as the end of the
  // row. The links carry `fromtype` along, because `save` asks for it after the last invoice.
  const leadsTo = (to: number, among = chosen) =>
    among[to] &&
    `ListAdd.ashx?${from ? `fromtype=${from}&` : ''}ids=${among.map(({ id }) => id).join()}&place=${to}`;
  // With the chosen 4, 7, 9 and place 1, `back` opens 4 at place 0 and `next` opens 9 at place 2.
  // `without` has 4, 9 left and stays at place 1, which is now 9. With a single invoice nothing is
  // left, the place becomes -1, and `without` is undefined.
  return {
    invoice,
    back: leadsTo(place - 1),
    next: leadsTo(place + 1),
    /** Where the user is led when this one isn't claimed after all. */
    without: leadsTo(Math.min(place, others.length - 1), others),
  };
}

/**
 * Titles with 出租 or 火车 become class 4, 交通费, all others class 3, 办公费; the user can change it in the
 * form. The amount is what `openAmount` still leaves, not the total of the invoice.
 */
const toLine = (invoice: Invoice): Expense => ({
  id: -invoice.id,
  kind: /出租|火车/.test(titleOfKind(invoice.kind)) ? 4 : 3,
  number: invoice.number,
  amount: openAmount(invoice),
  invoices: 1,
  date: invoice.date,
  remark: invoice.seller,
});

/** One line of the claim: new, to be changed, or from an invoice. */
function openedLine(request: PageRequest) {
  // An invoice in the address goes before `line`.
  const { invoice } = stepOf(request);
  // Without `line` this is 0, the sign of a new one.
  const id = invoice ? -invoice.id : Number(request.query.get('line'));
  // Also finds an invoice's line that was saved earlier, since its id follows from the invoice.
  // Saving it again replaces it instead of adding a second.
  const line = claimOf(request).lines.find((one) => one.id === id);
  // An invoice without a line is no error: it just hasn't been saved yet. An id from `line` that
  // isn't found belongs to a line deleted in the meantime.
  if (id && !line && !invoice) refuse('该明细已被删除');
  return { id, line };
}

/** The number of an invoice is typed, or comes with one that is chosen. */
function invoiceField({ company }: PageRequest, number: string) {
  // The line stores only the number. If it is that of a known invoice, the link shows it and the
  // typed field stays empty; otherwise it is the other way round.
  const chosen = invoicesOf(company).find((invoice) => invoice.number === number);
  // `invoicenum` and `id` are columns of `invoiceList`, so rename them in both places.
  const columns = { autocomplete: { returndatacols: 'InvoiceID=invoicenum|id' } } as object;
  return field.composite('InvoiceNumber_Html', '发票号码', [
    field.text('InvoiceNumber', '', chosen ? '' : number, tells('InvoiceNumberChange')),
    field.link('InvoiceID', '', chosen && { id: chosen.id, title: number }, 'InvoiceList.ashx', {
      ...columns,
      ...tells('InvoiceChange'),
    }),
  ]);
}

/**
 * Opening and choosing an invoice both build the form here, so that a chosen invoice fills the
 * same fields.
 */
const lineGroup = (request: PageRequest, { kind, amount, number, invoices, date, remark }: Expense): Group =>
  field.group('line', '费用信息', [
    field.select('FeeType', '费用分类', kind, field.choices(kinds), required),
    invoiceField(request, number),
    field.money('FeeMoney', '报销金额', amount, required),
    field.field('intbox', 'InvoiceCount', '发票张数', invoices, required),
    field.date('FeeDate', '费用日期', date, required),
    field.lines('Intro', '备注', remark),
    field.hidden('iscontinue', 0),
  ]);

/**
 * Read from what the form sends, not from the address: the user may have picked another invoice
 * since opening.
 */
const chosenInvoice = (request: PageRequest) =>
  invoicesOf(request.company).find(({ id }) => id === request.number('InvoiceID'));

/** The invoice isn't claimed. */
const dropButton: ToolButton = {
  dbname: 'App_OnDelete',
  cmdkey: 'bill.callback',
  action: 'SysBillCallBack',
  title: '删除',
  ico: 'delete',
};

const lineForm = formPage({
  open(request) {
    const { invoice, back, next } = stepOf(request);
    const { line } = openedLine(request);
    // Keeps the whole query, so that a button's request finds the same invoice or line again.
    const url = `ListAdd.ashx?${request.query}`;
    const isNew = !invoice && !line;
    const save = isNew ? '生成单据' : next ? '保存，下一张' : '保存';
    // The others are put in front of it one by one. With all three the order is delete, previous,
    // save.
    const buttons: ToolButton[] = [{ ...saveButton(save), url }];
    if (back) buttons.unshift({ dbname: 'App_OnPrePage', title: '上一张', url });
    if (next) buttons.unshift({ ...dropButton, url });
    // A saved line goes before the invoice it came from, so paging back shows what the user
    // entered and not the invoice's own figures.
    return {
      title: invoice ? '发票报销' : line ? '报销明细编辑' : '报销明细添加',
      groups: [lineGroup(request, line ?? (invoice && toLine(invoice)) ?? emptyLine())],
      cmdbuttons: buttons,
    };
  },
  changed(request) {
    const invoice = chosenInvoice(request);
    // A typed number, or a link that was emptied, changes nothing in the other fields.
    if (request.event !== 'InvoiceChange' || !invoice) return undefined;
    return changes([lineGroup(request, toLine(invoice))], ['FeeType', 'FeeMoney', 'FeeDate', 'Intro']);
  },
  // Leads on without adding a line: to the next of the remaining invoices, or out of the form when
  // none remains.
  lineButton(request) {
    const { without } = stepOf(request);
    return run(request, without ? call('ui.Redirect', without) : call('ui.close'));
  },
  save(request) {
    const claim = claimOf(request);
    const { id, line } = openedLine(request);
    const invoice = chosenInvoice(request);
    // A chosen invoice's number goes before a typed one. Class 0 counts as none and is refused.
    const saved = {
      id: id || claim.nextId++,
      kind: request.number('FeeType') || refuse('请选择费用分类'),
      amount: request.number('FeeMoney'),
      number: invoice?.number ?? request.text('InvoiceNumber'),
      invoices: request.number('InvoiceCount'),
      date: request.text('FeeDate'),
      remark: request.text('Intro'),
    };
    // Written this way round, the test also stops an amount that is no number, which `<= 0` would
    // let through.
    if (!(saved.amount > 0)) refuse('报销金额必须大于0');
    // Asked before the lines are touched, so a question that ends the request leaves the claim
    // unchanged.
    if (invoice && saved.amount > invoice.amount) request.confirm('报销金额超过发票金额，是否继续？');
    // A known line keeps its place, a new one goes to the end. The comparison is by object, which
    // works because `openedLine` took `line` from this same claim.
    claim.lines = line ? claim.lines.map((one) => (one === line ? saved : one)) : [...claim.lines, saved];
    claim.shares = [];
    const tell = call('app.sendMessage', 'edit-details-save');
    // `iscontinue` opens an empty form, even in the middle of a row of invoices. Otherwise the
    // next invoice follows, and after the last one this is undefined.
    const next = request.number('iscontinue') ? 'ListAdd.ashx' : stepOf(request).next;
    if (next) return run(request, tell, call('ui.Redirect', next));
    // Invoices that come from their folder have no claim below them yet.
    if (request.query.has('fromtype'))
      return run(
        request,
        call('ui.toast', '保存成功'),
        call('ui.Redirect', 'DetailInfoAdd.ashx'),
        call('ui.close'),
      );
    return run(request, call('ui.toast', '保存成功'), tell, call('ui.close'));
  },
  others: { App_OnPrePage: (request) => run(request, call('ui.Redirect', stepOf(request).back)) },
});

const invoiceList = listPage<Invoice>({
  title: '选择发票',
  // An invoice that is claimed in full can't be chosen again; one claimed in part still can.
  rows: ({ company }) => invoicesOf(company).filter((invoice) => openAmount(invoice) > 0),
  search: ({ seller, number }) => [seller, number],
  columns: [
    { dbname: 'invoicenum', caption: '发票号码', value: ({ number }) => number },
    { dbname: 'seller', caption: '销售方', value: ({ seller }) => seller },
    { dbname: 'amount', caption: '金额', value: ({ amount }) => amount.toFixed(places.money) },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

// Its shares

const totalOf = ({ lines }: Claim, kind: number) =>
  lines.reduce((sum, line) => sum + (line.kind === kind ? line.amount : 0), 0);

/** At first, two departments bear each class of expense, one of them all of it. */
function sharesOf(claim: Claim): Share[] {
  // Made once and then kept, so that shares entered by the user survive another opening.
  if (!claim.shares.length) {
    // A class without an amount gets no shares. That also spares the ratio below a division by 0.
    const used = kinds.map((_, place) => place + 1).filter((kind) => totalOf(claim, kind));
    // From the noted lines come ids 2 and 3 with 1200.5 and 0, then 4 and 5 with 300 and 0.
    claim.shares = used.flatMap((kind) => [
      { id: kind * 2, kind, department: '采购部', amount: totalOf(claim, kind) },
      { id: kind * 2 + 1, kind, department: '销售部', amount: 0 },
    ]);
  }
  return claim.shares;
}

/**
 * Needs the claim for the sum of each class: 300 of 1200.5 shows as 24.99. The row number is
 * looked up by object, so the rows must be those in `claim.shares` and not copies.
 */
const shareColumns = (claim: Claim): DetailColumn<Share>[] => [
  carried('id', ({ id }) => id),
  info('@indexcol', '序号', (share) => claim.shares.indexOf(share), { uitype: 'lvwindexcol' }),
  info('Sort', '费用分类', ({ kind }) => kindName(kind)),
  info('Department', '部门', ({ department }) => department),
  input('Ratio', '分摊比例', ({ kind, amount }) => ((amount / totalOf(claim, kind)) * 100).toFixed(2), {
    uitype: 'numberbox',
    dbtype: 'number',
    unit: '%',
    max: 100,
  }),
  input('Amount', '分摊金额', ({ amount }) => amount.toFixed(places.money), {
    uitype: 'moneybox',
    dbtype: 'money',
  }),
  info('RemainingBudget', '剩余预算', ({ department }) => (department === '采购部' ? 5000 : 0), {
    uitype: 'moneybox',
  }),
  carried('BzIntro', () => 'RMB'),
];

/**
 * Opening and saving share this check, as there is nothing to divide without lines. It also makes
 * the first shares if there are none.
 */
function checkedShares(request: PageRequest): Share[] {
  const claim = claimOf(request);
  if (!claim.lines.length) refuse('请添加报销明细');
  return sharesOf(claim);
}

const sharingForm = formPage({
  open(request) {
    // Comes before the columns, which read `claim.shares`: `checkedShares` may only now fill it.
    const lines = new OpenLines('', checkedShares(request));
    const list = detailList('DetailSharingList', '分摊明细', shareColumns(claimOf(request)), lines);
    return { title: '费用分摊', groups: [field.group('DetailSharingGroup', '分摊明细', [list])] };
  },
  save(request) {
    const claim = claimOf(request);
    const shares = checkedShares(request);
    // Only the amounts are taken, by id; the ratio isn't read, as it is worked out from them at
    // the next opening. A share that isn't sent counts as 0 below.
    const amounts = new Map(
      readList(request.text('DetailSharingList')).map(({ id, Amount }) => [Number(id), Number(Amount)]),
    );
    // Rounded shares may miss a cent.
    const changed = shares.map((share) => ({ ...share, amount: amounts.get(share.id) ?? 0 }));
    // Each class must add up for itself. Too much in one can't make up for too little in another.
    for (const kind of new Set(shares.map((share) => share.kind))) {
      const sum = changed.reduce((all, share) => all + (share.kind === kind ? share.amount : 0), 0);
      // For a class of 1200.5, shares of 1200.49 pass and 1200.48 are refused. The half cent on
      // top leaves room for the inexact sums of floating point.
      if (Math.abs(sum - totalOf(claim, kind)) > 0.015) refuse(`分摊金额与报销金额不符：${kindName(kind)}`);
    }
    // Set only when all classes have passed. Until then `changed` holds copies, so a refusal
    // leaves the old shares in place.
    claim.shares = changed;
    return '保存成功';
  },
});

// Its approval

const approvedColumns = (): DetailColumn<Expense>[] => [
  info('FeeType', '费用分类', ({ kind }) => kindName(kind)),
  info('FeeDate', '费用日期', ({ date }) => date),
  info('InvoiceCount', '发票张数', ({ invoices }) => invoices),
  info('Department', '部门', () => '采购部'),
  info('Payee', '收款人', () => '陶晓岚'),
  info('Ratio', '税率', () => 6),
  info('FeeMoney', '报销金额', ({ amount }) => amount.toFixed(places.money)),
  info('Intro', '备注', ({ remark }) => remark),
  approved,
];

const approvalForm = formPage({
  open(request) {
    // The lines come from the claim in the session, and `save` hands the same ones to `approve` as
    // the measure for the amounts sent.
    const lines = new OpenLines('', claimOf(request).lines);
    const list = detailList('BxApproveDetailList', '报销明细', approvedColumns(), lines);
    return {
      title: '审批执行',
      groups: [field.group('BxApproveGroup', '报销明细', [list])],
      tools: [saveButton('同意')],
    };
  },
  // The name must be the one that `open` gives its list.
  save: (request) =>
    approve(request.text('BxApproveDetailList'), claimOf(request).lines, '审批金额不能超过报销金额'),
});

/**
 * All keys share one folder, because the redirects and links above mostly name just the page, such
 * as `ListAdd.ashx`.
 */
export const pages: Pages = {
  [`${folder}DetailInfoAdd.ashx`]: claimForm,
  [`${folder}BaseInfoAdd.ashx`]: baseForm,
  [`${folder}ListAdd.ashx`]: lineForm,
  [`${folder}InvoiceList.ashx`]: invoiceList,
  [`${folder}PaySharing.ashx`]: sharingForm,
  [`${folder}Detail.ashx`]: approvalForm,
};

/**
 * The keys repeat texts used above, so change both together. Those with a comma or question mark
 * need quotes. 分摊金额与报销金额不符 stands without the class that `save` adds after it.
 */
export const english = {
  报销明细添加: 'Add to the expense lines',
  审批金额不能超过报销金额: 'No more can be approved than is claimed',
  发票号码: 'Invoice number',
  '报销金额超过发票金额，是否继续？': 'This is more than the invoice says. Go on?',
  报销基本信息: 'Base data of the claim',
  报销编号: 'Claim number',
  报销主题: 'Subject of the claim',
  发票张数: 'Invoices',
  报销明细编辑: 'Edit the expense lines',
  发票报销: 'Expense of an invoice',
  '保存，下一张': 'Save, next one',
  上一张: 'Previous one',
  费用信息: 'Expense',
  招待费: 'Entertainment',
  交通费: 'Transport',
  收款方: 'Kind of payee',
  收款人: 'Payee',
  收款账号: 'Account',
  开户行: 'Bank',
  员工: 'Employee',
  费用分摊: 'Share costs',
  分摊明细: 'Lines of the shares',
  分摊比例: 'Ratio',
  分摊金额: 'Shared amount',
  请添加报销明细: 'Please add expense lines',
  该报销单已提交: 'This claim has been submitted',
  请填写报销主题: 'Please enter the subject',
  请选择费用分类: 'Please select the class of expense',
  报销金额必须大于0: 'The amount must be above 0',
  分摊金额与报销金额不符: 'The shares do not add up to the amount claimed',
};

/**
 * What employees apply for, return and claim, and what the company pays to others, in lists. Each list of expenses has an
 * older server page, too, with the same records.
 */
import type { ToolButton } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { call, places, run } from '../framework/answers.ts';
import { recordToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { addButton, type Column, type Filter, listPage, placed } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { withButtons } from '../framework/row-steps.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';

/**
 * One shape for applications, returns, claims and payments; in a payment, person holds the title
 * of the supplier.
 */
interface Expense {
  id: number;
  title: string;
  person: string;
  kind: string;
  amount: number;
  date: string;
  state: string;
  /**
   * Empty, 待付款 or 已付款; create fills it for approved records alone.
   */
  paid: string;
}

/**
 * Twelve cities with four titles each are enough for 48 records of a subject; the 46 claims
 * already reach the last city. Higher counts need more cities or titles.
 */
const cities = [
  '杭州',
  '苏州',
  '宁波',
  '无锡',
  '嘉兴',
  '绍兴',
  '常州',
  '合肥',
  '南京',
  '上海',
  '温州',
  '台州',
];
const kinds = ['差旅费', '办公费', '招待费', '交通费'];
/**
 * Dealt out in turn, so two of four records in a row are approved. byState drops the double from
 * its options.
 */
const states = ['待审批', '审批通过', '审批通过', '审批未通过'];

const subjects = {
  applications: ['供应商走访', '仓库标签打印机', '客户来访接待', '展会布展用车'],
  returns: ['展会备用金返还', '出差借款返还'],
  claims: ['供应商走访', '办公用品采购', '客户接待', '市内交通'],
  payments: ['五金件货款', '包装材料货款', '设备维保费', '物流运费'],
};
type Subject = keyof typeof subjects;

const create = (subject: Subject, count: number, { staff, suppliers }: Company): Expense[] =>
  Array.from({ length: count }, (_, place) => {
    const titles = subjects[subject];
    const state = states[place % states.length]!;
    // The place decides the whole record. Place 5 of the claims gets id 6, the title 苏州办公用品采购, 180
    // + 1837.5 = 2017.5, 审批通过 and, as 5 % 3 isn't 0, 已付款. Staff are gone round again when they run
    // out, suppliers are not, so a company needs at least as many suppliers as payments.
    return {
      id: place + 1,
      title: cities[Math.floor(place / titles.length)]! + titles[place % titles.length]!,
      person: subject === 'payments' ? suppliers[place]!.title : staff[(place * 5) % staff.length]!.name,
      kind: kinds[place % kinds.length]!,
      amount: 180 + ((place * 367.5) % 4200),
      date: day(-place * 2),
      state,
      paid: state !== '审批通过' ? '' : place % 3 ? '已付款' : '待付款',
    };
  });

/**
 * The newer lists, the older ones and the details read these same arrays, so a record that was
 * filed or approved through one page shows on the others.
 */
const expenses = records((company: Company) => ({
  applications: create('applications', 9, company),
  returns: create('returns', 4, company),
  claims: create('claims', 46, company),
  payments: create('payments', 8, company),
}));

/**
 * What a form supplies; fileExpense sets the id, the person and both states itself.
 */
type Filed = Pick<Expense, 'title' | 'kind' | 'amount' | 'date'>;

/** What the user has sent in waits at the top of its list. */
export function fileExpense(company: Company, subject: Subject, filed: Filed): void {
  const known = expenses(company)[subject];
  const { name } = company.user;
  // Ids run from 1 without gaps, so the count before adding, plus one, is free: after 46 claims
  // comes 47. This holds as long as records aren't removed from these arrays.
  known.unshift({ ...filed, id: known.length + 1, person: name, state: '待审批', paid: '' });
}

const search = ({ title, person, kind }: Expense) => [title, person, kind];

const byState: Filter<Expense> = {
  dbname: 'state',
  title: '审批状态',
  value: ({ state }) => state,
  options: [...new Set(states)].map((state) => ({ n: state, v: state })),
};
const byDate: Filter<Expense> = { dbname: 'date', title: '日期', value: ({ date }) => date, range: 'dates' };

/** What has become of a record, in the user's language. */
const progress = ({ state, paid }: Expense, request: PageRequest) =>
  [state, paid].flatMap((word) => (word ? inMarkup(request, word) : [])).join('|');

// The lists, with buttons on their cards

const cell = (
  dbname: string,
  caption: string | undefined,
  value: Column<Expense>['value'],
  more?: Partial<Column<Expense>>,
): Column<Expense> => ({ dbname, caption, value, ...more });

/**
 * front names the column sign in shared, which holds the ￥, so this column belongs in lists that
 * include shared. The amount itself stays a number.
 */
const money = (dbname: string, caption: string) =>
  cell(dbname, caption, ({ amount }) => amount, {
    front: 'sign',
    more: { uitype: 'moneybox', dbtype: 'money' },
  });

const shared = [
  cell('Kind', '费用分类', ({ kind }) => kind),
  cell('Date', '日期', ({ date }) => date),
  cell('op', '操作', () => 'button:[查看,@Id][审批,@isOpen][撤回,@isOpen&&@Id]'),
  cell('Id', undefined, ({ id }) => id),
  cell('isOpen', undefined, ({ state }) => Number(state === '待审批')),
  cell('sign', undefined, () => '￥'),
];

interface ExpenseList {
  subject: Subject;
  title: string;
  columns: Column<Expense>[];
  tools?: ToolButton[];
}

/** The pages of a list: the list itself, and a record to read. */
function listPages(path: string, { subject, title, columns, tools }: ExpenseList): Pages {
  const rows = (company: Company) => expenses(company)[subject];
  // Cuts off the file name, so that the details land beside their list:
  // expenseapply/ExpenseApplyList.ashx leaves expenseapply/.
  const folder = path.replace(/\w+\.ashx$/, '');
  const list = listPage<Expense>({
    title,
    rows: ({ company }) => rows(company),
    search,
    columns: [...columns, ...shared],
    link: 'Details.ashx?ord={@Id}',
    sort: ['Date', 'Kind'],
    filters: [byState, byDate],
    tools,
  });
  // The words in steps must be those of the buttons in op, and the state each starts from must
  // agree with isOpen. Changing a word or a state in one place needs the same change in the other.
  return {
    [path]: withButtons(list, {
      rows,
      steps: { 审批: ['待审批', '审批通过', '审批后不能再修改，是否继续？'], 撤回: ['待审批', '已撤回'] },
      opens: ({ id }) => `${folder}Details.ashx?ord=${id}`,
    }),
    [`${folder}Details.ashx`]: details(subject),
  };
}

/**
 * Looks the record up at each request, so the page shows its current state; an id that isn't found
 * is refused. As a const it must be set before pages calls listPages while the module loads.
 */
const details = (subject: Subject): Page =>
  formPage({
    open(request) {
      const record = request.named(expenses(request.company)[subject]) ?? refuse('该记录已被删除');
      return recordToRead('费用详情', record.id, [
        field.text('title', '主题', record.title),
        field.text('person', '人员', record.person),
        field.text('kind', '费用分类', record.kind),
        field.text('amount', '金额', `￥ ${record.amount.toFixed(places.money)}`),
        field.text('date', '日期', record.date),
        field.text('state', '审批状态', record.state),
      ]);
    },
  });

const applications = 'sysn/view/finace/pages/expenses/expenseapply/';
const returns = 'sysn/view/finace/pages/expenses/expensereturn/';
const claims = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/';

/**
 * Relative to the folder of the claims: two steps up from Expenses/Reimbursement/ it reaches
 * MobilePhone/NoteFolder/List.ashx.
 */
const folder = '../../NoteFolder/List.ashx';

/** The first one stands at the top, the others in a bar at the foot. */
const claimTools: ToolButton[] = [
  { ...addButton('BaseInfoAdd.ashx'), dbname: 'addbtn' },
  { dbname: 'claims', title: '报销单', cmdkey: '_url', url: 'List.ashx' },
  { ...addButton(folder), dbname: 'invoiceadd' },
  { dbname: 'invoicebtn', title: '发票夹', cmdkey: '_url', url: folder },
];

// The older ones

const older = 'sysa/mobilephone/financeManage/';

/**
 * The name makes the address, the id and the button: applylist gives applylist.asp and, without
 * its list, apply/add.asp, the form for a new one. The lists of claims and of uses both show the
 * subject claims, where both forms file their records.
 */
const olderList = (name: string, subject: Subject, title: string, records: string): Pages => ({
  [`${older}${name}.asp`]: tablePage<Expense>({
    title,
    id: `sysamobilephonefinanceManage${name}_list`,
    rows: ({ company }) => expenses(company)[subject],
    search,
    tabs: {
      全部: () => true,
      待审批: ({ state }) => state === '待审批',
      // Whatever isn't waiting, so refused and withdrawn records count as reviewed too.
      已审批: ({ state }) => state !== '待审批',
    },
    sort: { 日期: ({ date }) => date, 金额: ({ amount }) => amount },
    filters: [{ ...byState, dbname: 'sp' }, byDate],
    // These names must match the placeholders in fields and in link, where ord carries the id to
    // the details page of the newer list.
    cells: (expense, request) => ({
      title: expense.title,
      person: expense.person,
      sort1: expense.kind,
      bzcode: '￥',
      money1: expense.amount.toFixed(places.money),
      bxdate: expense.date,
      state: progress(expense, request),
      ord: expense.id,
    }),
    link: `../../../${records}Details.ashx?ord={@ord}`,
    tools: [addButton(`${name.replace('list', '')}/add.asp`)],
    fields: [
      { text: '{@title}' },
      { text: '{@person}' },
      { text: '{@state}', caption: '状态' },
      { text: '{@sort1}', caption: '分类' },
      { text: '{@bxdate}', caption: '日期' },
      { text: '{@bzcode} {@money1}', caption: '金额' },
    ],
  }),
});

// Payments to suppliers

const payouts = 'sysn/view/payoutsure/';

/** The client knows the columns by their places. */
const payoutList = (title: string, isListed: (payment: Expense) => boolean, action?: Column<Expense>) =>
  listPage<Expense>({
    title,
    // Filtered at each request, so a payment that was just approved is gone from the waiting list
    // when that is read again.
    rows: ({ company }) => expenses(company).payments.filter(isListed),
    search,
    filters: [byState],
    columns: placed({
      0: cell('title', '主题', ({ title }) => title),
      1: cell('supplier', '供应商', ({ person }) => person),
      2: cell('money', '金额', ({ amount }) => `￥ ${amount.toFixed(places.money)}`),
      3: cell('date', '付款日期', ({ date }) => date),
      5: cell('state', '状态', progress),
      7: action ?? cell('action', undefined, () => ''),
    }),
  });

/**
 * The link sits inside a card, and stopPropagation keeps its click from reaching what lies around
 * it. It calls the address of payments with the id to approve.
 */
const approval = cell('action', '审批', ({ id }, request) => {
  const opens = `window.event.stopPropagation();app.OpenUrl('../payoutsure/MobilePayoutSureList.ashx?approve=${id}')`;
  return `<a onclick="${opens}">${inMarkup(request, '审批')}</a>`;
});

const waiting = payoutList('待审批付款', ({ state }) => state === '待审批', approval);
const made = payoutList('实际付款列表', ({ paid }) => paid === '已付款');

/**
 * One address with three uses. paid is looked at first and lists what was paid; a known id in
 * approve approves that payment; otherwise the waiting payments are listed.
 */
function payments(request: PageRequest) {
  if (request.query.has('paid')) return made(request);
  const payment = request.named(expenses(request.company).payments, 'approve');
  if (!payment) return waiting(request);
  // Changes the stored record itself, so the lists see it. As 待付款 it leaves the waiting list but
  // isn't among the paid ones yet.
  Object.assign(payment, { state: '审批通过', paid: '待付款' });
  // The refresh makes the client read the list again, now without the approved payment.
  return run(request, call('ui.toast', '审批成功'), call('app.RefreshPage', 'window'));
}

/**
 * listPages brings a list together with its details, and olderList adds older pages over the same
 * applications and claims. Payments have lists but no details page here.
 */
export const pages: Pages = {
  ...listPages(`${applications}ExpenseApplyList.ashx`, {
    subject: 'applications',
    title: '费用申请列表',
    columns: [
      cell('Title', '主题', ({ title }) => title),
      cell('SqName', '申请人', ({ person }) => person),
      cell('ApprovalStatus', '审批状态', ({ state }) => state),
      money('Sqmoney', '申请金额'),
    ],
    tools: [addButton('ExpenseApply.ashx')],
  }),
  ...listPages(`${returns}ExpenseReturnList.ashx`, {
    subject: 'returns',
    title: '费用返还列表',
    columns: [
      cell('Title', '主题', ({ title }) => title),
      cell('CateName', '返还人', ({ person }) => person),
      cell('ApprovalStatus', '审批状态', ({ state }) => state),
      money('Money', '返还金额'),
    ],
  }),
  ...listPages(`${claims}List.ashx`, {
    subject: 'claims',
    title: '费用报销列表',
    columns: [
      cell('Title', '主题', ({ title }) => title),
      cell('payer', '报销人', ({ person }) => person),
      cell('ApproveStatus', '审批状态', ({ state }) => state),
      cell('Process', '付款状态', ({ paid }) => paid),
      money('smoney', '报销金额'),
    ],
    tools: claimTools,
  }),
  ...olderList('applylist', 'applications', '费用申请', applications),
  ...olderList('expenditurelist', 'claims', '费用报销', claims),
  ...olderList('employlist', 'claims', '费用使用', claims),
  [`${payouts}MobilePayoutList.ashx`]: payoutList('付款计划', () => true),
  [`${payouts}MobilePayoutSureList.ashx`]: payments,
};

/**
 * The last two share an address; ?paid=1 makes payments answer with what was paid instead of what
 * waits.
 */
export const entries: Entry[] = [
  { title: '费用申请列表', ico: 'draft', subject: 'expenses', url: `${applications}ExpenseApplyList.ashx` },
  { title: '费用返还列表', ico: 'returned', subject: 'expenses', url: `${returns}ExpenseReturnList.ashx` },
  { title: '费用报销列表', ico: 'expense', subject: 'expenses', url: `${claims}List.ashx` },
  { title: '旧版费用申请', ico: 'approval', subject: 'expenses', url: `${older}applylist.asp` },
  { title: '旧版费用报销', ico: 'purchase-order', subject: 'expenses', url: `${older}expenditurelist.asp` },
  { title: '旧版费用使用', ico: 'sales', subject: 'expenses', url: `${older}employlist.asp` },
  { title: '付款计划', ico: 'schedule', url: `${payouts}MobilePayoutList.ashx` },
  { title: '待审批付款', ico: 'approval', url: `${payouts}MobilePayoutSureList.ashx` },
  { title: '实际付款列表', ico: 'expense', url: `${payouts}MobilePayoutSureList.ashx?paid=1` },
];

/**
 * The last four keys contain 日期 and 金额, the names that olderList gives its two sorts; renaming a
 * sort there needs new keys here.
 */
export const english = {
  费用申请列表: 'Requested expenses',
  费用返还列表: 'Returned expenses',
  费用报销列表: 'Claims',
  费用申请: 'Expense requests',
  费用报销: 'Expense claims',
  费用使用: 'Use of expenses',
  旧版费用申请: 'Expense requests (older)',
  旧版费用报销: 'Expense claims (older)',
  旧版费用使用: 'Use of expenses (older)',
  使用日期: 'Used on',
  费用详情: 'Expense details',
  返还人: 'Returned by',
  报销人: 'Claimed by',
  付款状态: 'Payment state',
  报销分类: 'Class of expense',
  计划金额: 'Planned amount',
  撤回: 'Withdraw',
  已撤回: 'Withdrawn',
  审批未通过: 'Refused',
  已审批: 'Reviewed',
  已付款: 'Paid',
  待付款: 'To be paid',
  待审批付款: 'Payments to approve',
  实际付款列表: 'Payments',
  付款日期: 'Paid on',
  '审批后不能再修改，是否继续？': 'This can’t be changed after the approval. Go on?',
  '按日期排序(升)': 'Sorted by Date(rise)',
  '按日期排序(降)': 'Sorted by Date(drop)',
  '按金额排序(升)': 'Sorted by Amount(rise)',
  '按金额排序(降)': 'Sorted by Amount(drop)',
};

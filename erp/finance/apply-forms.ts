/**
 * Applications and claims in the older server pages, where lines are entered and ticked on pages of their own.
 * `/?open=sysa/mobilephone/financeManage/expenditure/add.asp` claims expenses, and `apply/add.asp` applies for them;
 * `employ/add.asp` tells how they were used.
 */
import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { answer, type Form, form, message, places } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { fileExpense } from './expense-lists.ts';
import { askForApprover, older } from './older-forms.ts';

/**
 * A line of expenses, entered on a page of its own. Lines wait in one array per company and kind
 * of form until a form takes them. Ids start at 1, since 0 stands in the addresses for a line that
 * isn't stored yet.
 */
interface Expense {
  id: number;
  kind: string;
  amount: number;
  sheets: number;
  date: string;
  /** It belongs to the form. */
  isChosen: boolean;
}

/** Classes of expenses, each with its budget. */
const budgets: Record<string, number> = { 差旅费: 1500, 办公费: 800, 招待费: 300, 交通费: 400 };
/**
 * The order counts: the select in lineForm sends a place counted from 1, and changeLine turns it
 * back into a name. So 2 is 办公费, and 0 means that nothing is chosen.
 */
const kinds = Object.keys(budgets);

/**
 * What sets the three forms apart; claims, applications and uses share the functions that take one
 * of these.
 */
interface Subject {
  title: string;
  /** The title of the lines. */
  lines: string;
  total: string;
  /** The server's names for the form, for that of a line, and for the list of all lines. */
  names: [form: string, line: string, list: string];
  layout: string;
  /** The budget is looked at before the form is saved. */
  hasBudget?: boolean;
  /**
   * Gives the stored array itself, with ticked and unticked lines. saveForm, changeLine and
   * lineList splice it in place, so a copy here would lose their changes.
   */
  expenses(request: PageRequest): Expense[];
  /** The list in which the form is found. */
  list: 'claims' | 'applications';
}

const folder = 'sysa/mobilephone/financeManage/';

/**
 * The id also sets the date and the number of receipts: id 1 gets two sheets, id 2 gets one.
 */
const expense = (id: number, kind: string, amount: number, isChosen = true): Expense => ({
  id,
  kind,
  amount,
  sheets: 1 + (id % 2),
  date: day(-id),
  isChosen,
});
/**
 * With the third line unticked, the first claim comes to 1180.5 + 64 = 1244.50 with 2 + 1 = 3
 * receipts; the 239 stays out.
 */
const claimed = records(() => [
  expense(1, '差旅费', 1180.5),
  expense(2, '交通费', 64),
  expense(3, '办公费', 239, false),
]);
const wanted = records(() => [expense(1, '招待费', 260)]);
const used = records(() => [expense(1, '交通费', 38)]);

/**
 * The keys are also folders in the addresses that pagesOf puts together: expenditure becomes
 * financeManage/expenditure/add.asp. What was used is filed among the claims, as its list says.
 */
const subjects: Record<string, Subject> = {
  expenditure: {
    title: '费用报销单',
    lines: '报销明细',
    total: '报销金额',
    names: ['financeManageexpenditureadd', 'financemanageexpenditureedit', 'financemanageexpendituremxlist'],
    layout: 'bill.paybx.add',
    hasBudget: true,
    expenses: ({ company }) => claimed(company),
    list: 'claims',
  },
  apply: {
    title: '费用申请单',
    lines: '申请明细',
    total: '申请金额',
    names: ['financemanageapplyadd', 'financemanageapplymxedit', 'financemanageapplymxlist'],
    layout: 'bill.paysq.add',
    expenses: ({ company }) => wanted(company),
    list: 'applications',
  },
  employ: {
    title: '费用使用单',
    lines: '使用明细',
    total: '使用金额',
    names: ['financemanageemployadd', 'financemanageemploymxedit', 'financemanageemploymxlist'],
    layout: 'bill.f_pay.add',
    expenses: ({ company }) => used(company),
    list: 'claims',
  },
};

const nameOf = (name: string, kind: 'bill' | 'list') => `sysamobilephone${name}_${kind}`;
/**
 * A new array with the same line objects. Splicing the result would leave the stored lines as they
 * are, so code that removes lines works on the full array.
 */
const chosen = (expenses: Expense[]) => expenses.filter(({ isChosen }) => isChosen);
const sum = (expenses: Expense[], member: 'amount' | 'sheets') =>
  expenses.reduce((total, one) => total + one[member], 0);

// The form

/** The chosen lines. Their totals go along. */
function linesField({ lines }: Subject, expenses: Expense[]): Field {
  // The value joins both totals, such as 1244.50||3 for the sample claim. Without lines it is
  // 0.00||0, as sum starts from 0.
  const totals = [sum(expenses, 'amount').toFixed(places.money), sum(expenses, 'sheets')];
  return {
    id: 'mxlist',
    type: 'listview',
    caption: lines,
    value: totals.join('||'),
    source: {
      type: 'table',
      table: {
        cols: ['lname', 'money', 'date', 'sheets', 'id'].map((id) => ({ id })),
        rows: expenses.map(({ id, kind, amount, date, sheets }) => [
          kind,
          amount.toFixed(places.money),
          date,
          sheets,
          id,
        ]),
        layout: {
          fields: [{ text: '{@lname}' }, { text: '￥{@money}' }, { text: '{@date}' }],
        },
      },
    },
  };
}

/**
 * addForm and refresh both use these ids, so what is sent after a change of lines fits the fields
 * of the open form.
 */
const totalsOf = ({ total }: Subject, expenses: Expense[]): Field[] => [
  field.text('allmoney', '', sum(expenses, 'amount').toFixed(places.money), {
    caption: total,
    dbtype: 'money',
  }),
  field.text('allnum', '票据张数', sum(expenses, 'sheets')),
];

/**
 * Builds the form from the ticked lines kept for the company, so what was changed on the line
 * pages shows when it is opened again. Only a subject with a budget gets the user's id and a date
 * of the claim.
 */
function addForm(subject: Subject, request: PageRequest): Form {
  const expenses = chosen(subject.expenses(request));
  const { title, lines, names, layout, hasBudget } = subject;
  const { id, name } = request.company.user;
  return {
    id: nameOf(names[0], 'bill'),
    uitype: layout,
    title,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '主题', `${name} ${day(0)}`, required),
        ...(hasBudget ? [field.hidden('cateid', id), field.date('bxdate', '报销日期', day(0))] : []),
        ...totalsOf(subject, expenses),
        field.lines('intro', '备注', ''),
      ]),
      {
        ...field.group('lines', lines, [linesField(subject, expenses), { id: 'more', url: 'mxlist.asp' }]),
        bar: { url: 'mxedit.asp' },
      } as Group,
    ],
    tools: [{ caption: '提交', cmdkey: 'bill.dosave', url: 'add.asp?act=save&ord=0' }],
  };
}

/**
 * The checks come before any change: without a ticked line the form is refused, and without an
 * approver the answer asks for one while nothing is filed yet.
 */
function saveForm(subject: Subject, request: PageRequest): PageDocument {
  const expenses = subject.expenses(request);
  // The filed expense has room for one class, so the first ticked line lends it its own: the
  // sample claim goes in as 差旅费 although it holds 交通费 too.
  const [first] = chosen(expenses);
  if (!first) return refuse(`请添加${subject.lines}`);
  if (!request.text('approver')) return askForApprover(request);
  const amount = sum(chosen(expenses), 'amount');
  // Forms without a budget have no bxdate; they take day(0), as does a claim whose date was left
  // blank.
  const [title, date] = [request.text('title'), request.text('bxdate') || day(0)];
  fileExpense(request.company, subject.list, { title, date, kind: first.kind, amount });
  // Filed lines leave, unticked ones wait for the next form. The filter runs before splice empties
  // the array, and the array remains the one that the other pages read.
  expenses.splice(0, expenses.length, ...expenses.filter(({ isChosen }) => !isChosen));
  return message(request, '提交成功', { target: 'close' });
}

/** What the form takes when its lines have changed. */
function refresh(subject: Subject, request: PageRequest): Form {
  const expenses = chosen(subject.expenses(request));
  const head = subject.hasBudget ? [field.group('base', '基本信息', totalsOf(subject, expenses))] : [];
  return { title: '', groups: [...head, field.group('lines', '', [linesField(subject, expenses)])] };
}

const budget: Page = (request) => {
  const expenses = chosen(claimed(request.company));
  const excesslist = expenses.flatMap(({ id, kind }) => {
    // Adds up the whole class for each line, so lines of an overrun class all report the same
    // remainder: two of 差旅费 with 1000 and 700 give 1500 - 1700 = -200 twice.
    const spent = sum(
      expenses.filter((one) => one.kind === kind),
      'amount',
    );
    // A line's kind is one of kinds, the keys of budgets, so there is a budget to find. Spending
    // it exactly leaves 0, which is no excess.
    const left = budgets[kind]! - spent;
    return left < 0 ? [{ id, bzname: '人民币', residuemoney: left }] : [];
  });
  const all = Object.values(budgets).reduce((total, one) => total + one, 0);
  const left = all - sum(expenses, 'amount');
  // The id -1 belongs to no line and stands for all classes together. Their budgets make 3000, of
  // which the sample claim leaves 1755.50.
  if (left < 0) excesslist.push({ id: -1, bzname: '人民币', residuemoney: left });
  const json = { controltype: excesslist.length ? 2 : 0, excesslist };
  return answer(request, { json } as PageDocument['body']);
};

// Its lines

function lineForm({ names, lines }: Subject, known?: Expense): Form {
  // A new line goes out as line=0, which matches no stored id, so changeLine appends it instead of
  // replacing one.
  const address = (act: string) => `mxedit.asp?act=${act}&line=${known?.id ?? 0}`;
  const tool = (caption: string, act: string) => ({ caption, cmdkey: 'bill.dosave', url: address(act) });
  return {
    id: nameOf(names[1], 'bill'),
    uitype: 'bill.mxedit.add',
    title: known ? `${lines}编辑` : `${lines}添加`,
    groups: [
      field.group('line', '费用信息', [
        field.select(
          'kind',
          '费用分类',
          kinds.indexOf(known?.kind ?? '') + 1,
          field.choices(kinds),
          required,
        ),
        field.money('money', '金额', known?.amount ?? '', { ...required, type: 'money' }),
        field.field('intbox', 'sheets', '票据张数', known?.sheets ?? 1),
        field.date('date', '费用日期', known?.date ?? day(0), required),
      ]),
    ],
    tools: [
      tool('保存', 'save'),
      tool('保存并继续', 'next'),
      ...(known ? [{ ...tool('删除', 'delete'), cmdkey: 'bill.dodelete' }] : []),
    ],
  };
}

function changeLine({ expenses }: Subject, request: PageRequest, act: string): PageDocument {
  const all = expenses(request);
  const place = all.findIndex(({ id }) => id === Number(request.query.get('line')));
  if (act === 'delete') {
    all.splice(place, 1);
    return message(request, '删除成功', { target: 'close' });
  }
  const amount = request.number('money');
  // Written as a negation so that NaN, for which the comparison is false, is refused along with
  // zero and less.
  if (!(amount > 0)) refuse('金额必须大于0');
  // An edited line keeps its id; a new one gets the highest plus one, or 1 in an empty list thanks
  // to the 0 in Math.max. Saving also ticks a line that wasn't ticked.
  const line: Expense = {
    id: all[place]?.id ?? Math.max(0, ...all.map(({ id }) => id)) + 1,
    kind: kinds[request.number('kind') - 1] ?? refuse('请选择费用分类'),
    amount,
    sheets: request.number('sheets'),
    date: request.text('date'),
    isChosen: true,
  };
  // At the end of the array there is nothing to remove, so the same call appends a new line and
  // replaces a known one where it stands.
  all.splice(place < 0 ? all.length : place, 1, line);
  return act === 'next'
    ? message(request, '保存成功', { target: 'self', url: 'mxedit.asp' })
    : message(request, '保存成功', { target: 'close' });
}

/** All lines: those with a tick belong to the form. */
const lineList =
  ({ names, lines, expenses, hasBudget }: Subject): Page =>
  (request) => {
    // The request decides what this address does: checked sets ticks, id deletes, the command
    // refresh fetches the rows, and anything else gets the frame of the list.
    const all = expenses(request);
    if (request.has('checked')) {
      const line = Number(request.query.get('line'));
      // Without a line, or with 0, the tick goes to all lines at once; 1 sets it, another number
      // clears it.
      for (const one of all) if (!line || one.id === line) one.isChosen = request.number('checked') === 1;
      return message(request, '保存成功');
    }
    if (request.has('id')) {
      const deleted = request.text('id').split(',').map(Number);
      all.splice(0, all.length, ...all.filter(({ id }) => !deleted.includes(id)));
      return message(request, '删除成功！', { target: 'self' });
    }
    const report = {
      id: nameOf(names[2], 'list'),
      caption: lines,
      title: lines,
      tools: [
        { caption: '手动添加', url: 'mxedit.asp' },
        { caption: '确定', action: '_bill_refresh' },
        { caption: '删除', url: 'mxlist.asp' },
      ],
    };
    if (request.command !== 'refresh') return answer(request, { model: 'report', action: 'init', report });
    // Rows are bare arrays, so their values must stand in the order of cols; a column added to one
    // needs its place in the other.
    const table = {
      cols: ['checked', 'lname', 'money', 'id', 'date'].map((id) => ({ id })),
      rows: all.map(({ id, kind, amount, date, isChosen }) => [
        Number(isChosen),
        kind,
        amount.toFixed(places.money),
        id,
        date,
      ]),
      layout: {
        fields: [
          { text: '{@checked}', url: 'mxlist.asp?line={@id}' },
          { text: '{@lname}' },
          ...(hasBudget ? [{ text: '{@date}' }] : []),
          { text: '{@money}' },
        ],
      },
    };
    return answer(request, { model: 'report', source: { type: 'table', table } });
  };

/** A form, and what its tools do, by the word in their addresses. */
const formOr =
  (open: (request: PageRequest) => Form, act: (request: PageRequest, act: string) => PageDocument): Page =>
  (request) => {
    // Without act the form opens. saveForm takes any word for saving, while changeLine tells
    // delete and next from the rest.
    const command = request.query.get('act');
    return older(command ? act(request, command) : form(request, open(request)));
  };

function pagesOf(name: string, subject: Subject): Pages {
  const lineOf = (request: PageRequest) =>
    subject.expenses(request).find(({ id }) => id === Number(request.query.get('line')));
  return {
    [`${folder}${name}/add.asp`]: formOr(
      (request) => addForm(subject, request),
      (request) => saveForm(subject, request),
    ),
    [`${folder}${name}/add_refresh.asp`]: (request) => older(form(request, refresh(subject, request))),
    [`${folder}${name}/mxedit.asp`]: formOr(
      (request) => lineForm(subject, lineOf(request)),
      (request, act) => changeLine(subject, request, act),
    ),
    [`${folder}${name}/mxlist.asp`]: lineList(subject),
  };
}

export const pages: Pages = {
  ...Object.assign({}, ...Object.entries(subjects).map(([name, subject]) => pagesOf(name, subject))),
  'sysn/uview/finace/Pages/ExpensesClaim/GetBudgetMoney.ashx': budget,
};

/**
 * Keys repeat texts from above to the letter, such as 金额必须大于0 from changeLine, so a text reworded
 * there needs its key changed as well.
 */
export const english = {
  费用报销单: 'Claim of expenses',
  费用申请单: 'Request for expenses',
  费用使用单: 'Use of expenses',
  使用明细: 'Used for',
  使用金额: 'Amount used',
  票据张数: 'Number of receipts',
  报销日期: 'Date of the claim',
  金额必须大于0: 'The amount must be above 0',
};

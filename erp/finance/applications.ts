/**
 * Expenses that employees ask for before they spend them. They open with `/?open=` and these paths below
 * `sysn/view/finace/pages/expenses/expenseapply/`: `ExpenseApply.ashx` asks for them, `Approve.ashx` approves them.
 */
import type { Group } from '../../src/shell/page-document.ts';
import { day, month } from '../company/dates.ts';
import { sumOf } from '../company/receivables.ts';
import { call, callback, places, run, saveButton, sheet } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, info, input, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { reviewers } from '../purchase/submit.ts';
import { approve, approved } from './approval.ts';
import { fileExpense } from './expense-lists.ts';

const folder = 'sysn/view/finace/pages/expenses/expenseapply/';

interface Wish {
  id: number;
  kind: string;
  date: string;
  reason: string;
  amount: number;
  /** The numbers of its files. */
  files: string;
}

const wishes = records((): Wish[] => [
  { id: 1, kind: '差旅费', date: day(6), reason: '华东供应商年度走访', amount: 3200, files: '1' },
  { id: 2, kind: '办公费', date: day(9), reason: '仓库标签打印机', amount: 1860.5, files: '' },
]);

/** The client knows these columns by their places: those that can be changed, and those that are only read. */
const kinds = ['差旅费', '招待费', '办公费', '交通费'];

const changed: DetailColumn<Wish>[] = [
  input('PlanDate', '预计日期', ({ date }) => date),
  input('FeeType', '费用分类', ({ kind }) => kind),
  input('Count', '数量', () => 1),
  input('Intro', '用途', ({ reason }) => reason),
  input('Currency', '币种', () => '￥'),
];
const asked = info<Wish>('Asked', '申请金额', ({ amount }) => amount.toFixed(places.money));

const detailsGroup = (wishes: Wish[]): Group =>
  field.group('DetailInfo', '申请明细', [
    field.addingButtons('ExpenseApply', {
      title: '添加明细',
      htmlattrs: `${folder}MobileExpenseDetailAdd.ashx`,
    }),
    detailList(
      'paysqList',
      '申请明细',
      [carried('id', ({ id }) => id), ...changed, asked],
      new OpenLines('', wishes),
    ),
  ]);

const application = formPage({
  open: (request) => ({
    title: '费用申请添加',
    groups: [
      field.group('base', '基本信息', [field.text('Title', '申请主题', `${month()}费用申请`, required)]),
      detailsGroup(wishes(request.company)),
    ],
    tools: [saveButton('提交')],
  }),
  openLine: (request) => openLineOn(request, 'Line.ashx'),
  // Lines that were added are among them by now.
  changed: ({ company }) => ({ newbill: { groups: [detailsGroup(wishes(company))] } }),
  deleteLine: (request) => forget(request, [request.number('keyfieldvalue')]),
  others: {
    MobileBatchDelete: (request) =>
      forget(request, request.json<{ id: number }[]>('currrowdata')?.map(({ id }) => id) ?? []),
  },
  save(request) {
    const known = wishes(request.company);
    const { kind } = known[0] ?? refuse('请添加申请明细');
    if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request, '审批人'));
    if (!request.text('reviewers')) refuse('请选择审批人');
    const amount = sumOf(...known.map((wish) => wish.amount));
    fileExpense(request.company, 'applications', {
      title: request.text('Title'),
      kind,
      amount,
      date: day(0),
    });
    known.length = 0;
    return '提交成功';
  },
});

function forget({ company }: PageRequest, ids: number[]): void {
  const known = wishes(company);
  known.splice(0, known.length, ...known.filter(({ id }) => !ids.includes(id)));
}

const addLine = formPage({
  open: () => ({
    title: '费用申请明细添加',
    groups: [
      field.group('line', '费用信息', [
        field.select('FeeType', '费用分类', '', field.choices(kinds), required),
        field.text('Intro', '用途', '', required),
        field.money('Asked', '申请金额', '', required),
        field.date('PlanDate', '预计日期', day(1), required),
      ]),
    ],
  }),
  save(request) {
    const known = wishes(request.company);
    const amount = request.number('Asked');
    if (!(amount > 0)) refuse('申请金额必须大于0');
    known.push({
      id: Math.max(0, ...known.map(({ id }) => id)) + 1,
      kind: kinds[request.number('FeeType') - 1] ?? refuse('请选择费用分类'),
      date: request.text('PlanDate'),
      reason: request.text('Intro'),
      amount,
      files: '',
    });
    const tell = call('app.sendMessage', 'sd-select-product');
    const next = request.text('bill_dosave_next') && call('ui.Redirect', 'MobileExpenseDetailAdd.ashx');
    return run(request, call('ui.toast', '保存成功'), tell, next || call('ui.close'));
  },
});

const wishOf = ({ company, query }: PageRequest) =>
  wishes(company).find(({ id }) => id === Number(query.get('line'))) ?? refuse('该明细已被删除');

const lineForm = formPage({
  open(request) {
    const { kind, reason, amount } = wishOf(request);
    return {
      title: '申请明细编辑',
      groups: [
        field.group('line', kind, [
          field.text('Intro', '用途', reason, required),
          field.money('Asked', '申请金额', amount, required),
        ]),
      ],
    };
  },
  save(request) {
    Object.assign(wishOf(request), { reason: request.text('Intro'), amount: request.number('Asked') });
    const renewed = callback(request, { newbill: { groups: [detailsGroup(wishes(request.company))] } });
    return run(
      request,
      call('ui.toast', '保存成功'),
      call('app.sendMessage', 'bingfa_refres_detailList', renewed),
      call('ui.close'),
    );
  },
});

const approval = formPage({
  open({ company }) {
    const columns = [
      carried<Wish>('id', ({ id }) => id),
      ...changed,
      asked,
      approved,
      info<Wish>(
        'Files',
        '附件',
        ({ files }) => `__json:${JSON.stringify({ fieldvalue: files, files: company.files.posted(files) })}`,
        { uitype: 'uploadbox' },
      ),
    ];
    const list = detailList('appPaylist', '申请明细', columns, new OpenLines('', wishes(company)));
    return {
      title: '费用申请审批',
      groups: [field.group('details', '申请明细', [list])],
      tools: [saveButton('同意')],
    };
  },
  save: (request) => approve(request.text('appPaylist'), wishes(request.company), '审批金额不能超过申请金额'),
});

export const pages: Pages = {
  [`${folder}ExpenseApply.ashx`]: application,
  [`${folder}MobileExpenseDetailAdd.ashx`]: addLine,
  [`${folder}Line.ashx`]: lineForm,
  [`${folder}Approve.ashx`]: approval,
};

export const english = {
  费用申请审批: 'Approve expenses',
  申请主题: 'Subject',
  申请明细: 'Requested expenses',
  费用申请明细添加: 'Add a requested expense',
  预计日期: 'Planned for',
  申请金额必须大于0: 'The amount must be above 0',
  申请明细编辑: 'Edit the requested expense',
  申请金额: 'Requested amount',
  用途: 'Purpose',
  审批金额不能超过申请金额: 'No more can be approved than is requested',
  请添加申请明细: 'Please add expenses',
};

/**
 * Expenses that employees ask for before they spend them. They open with `/?open=` and these paths below
 * `sysn/uview/finace/Pages/MobilePhone/Expenses/Application/`: `Add.ashx` asks for them, `Approve.ashx` approves them.
 */
import type { Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { call, callback, places, run, saveButton } from '../framework/answers.ts';
import { carried, type DetailColumn, detailList, info, input, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { approve, approved } from './approval.ts';

const folder = 'sysn/uview/finace/Pages/MobilePhone/Expenses/Application/';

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
const changed: DetailColumn<Wish>[] = [
  input('PlanDate', '预计日期', ({ date }) => date),
  input('FeeType', '费用分类', ({ kind }) => kind),
  input('Count', '数量', () => 1),
  input('Intro', '用途', ({ reason }) => reason),
  input('Currency', '币种', () => '￥'),
];
const asked = info<Wish>('Asked', '申请金额', ({ amount }) => amount.toFixed(places.money));

const detailsGroup = (wishes: Wish[]): Group =>
  field.group('details', '申请明细', [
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
      field.group('base', '基本信息', [field.text('Title', '申请主题', '七月费用申请', required)]),
      detailsGroup(wishes(request.company)),
    ],
    tools: [saveButton('提交')],
  }),
  openLine: (request) => openLineOn(request, 'Line.ashx'),
  deleteLine(request) {
    const known = wishes(request.company);
    const place = known.findIndex(({ id }) => id === request.number('keyfieldvalue'));
    if (place >= 0) known.splice(place, 1);
  },
  save: ({ company }) => (wishes(company).length ? '提交成功' : refuse('请添加申请明细')),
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
  [`${folder}Add.ashx`]: application,
  [`${folder}Line.ashx`]: lineForm,
  [`${folder}Approve.ashx`]: approval,
};

export const entries: Entry[] = [
  {
    title: '费用申请添加',
    ico: 'draft',
    url: 'sysn/uview/finace/Pages/MobilePhone/Expenses/Application/Add.ashx',
  },
];

export const english = {
  费用申请审批: 'Approve expenses',
  申请主题: 'Subject',
  申请明细: 'Requested expenses',
  申请明细编辑: 'Edit the requested expense',
  申请金额: 'Requested amount',
  用途: 'Purpose',
  审批金额不能超过申请金额: 'No more can be approved than is requested',
  请添加申请明细: 'Please add expenses',
};

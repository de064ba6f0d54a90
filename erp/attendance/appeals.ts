/** Appeals against the clock: those that wait to be settled, and what is shown of one. */
import { callback, form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { folder } from './application-lists.ts';
import { type Appeal, appeals } from './requests.ts';

const more = { mobileui: { linkurl: 'ComplaintDetail.ashx?ord={@ID}' } };

const list = listPage<Appeal>({
  title: '待处理申诉',
  rows: ({ company }) => appeals(company),
  search: ({ by, text }) => [by.name, text],
  columns: [
    { dbname: 'Photos', caption: '头像', value: () => '' },
    { dbname: 'UserName', caption: '申诉人', value: ({ by }) => by.name, more },
    { dbname: 'CreateDate', caption: '申诉时间', value: ({ created }) => created },
    { dbname: 'ShouldTime', caption: '应打卡时间', value: ({ due }) => due, more },
    { dbname: 'Content', caption: '申诉内容', value: ({ text }) => text, more },
    { dbname: 'Status', caption: '状态', value: ({ result }) => result || '未处理' },
    { dbname: 'ID', value: ({ id }) => id },
  ],
});

/** The sheet on which it is settled. */
const settling = (request: PageRequest, { remark }: Appeal) =>
  form(request, {
    title: '处理申诉',
    groups: [
      field.group('base', '', [
        field.select('TreatmentStatus', '处理状态', '', field.choices(['已同意', '已驳回'])),
        field.lines('Remark', '处理意见', remark),
      ]),
    ],
  });

const details = (request: PageRequest, one: Appeal) =>
  form(request, {
    title: '申诉详情',
    groups: [
      field.group('base', '申诉信息', [
        field.text('UserName', '申诉人', one.by.name),
        field.text('CreateDate', '申诉时间', one.created),
        field.text('StatusTxt', '状态', one.result ? '已归档' : '未处理'),
        field.text('info', '考勤班次', '行政班 08:30–17:30'),
        field.text('ShouldTime', '应打卡时间', one.due),
        field.text('Content', '申诉内容', one.text),
      ]),
      field.group('records', '处理记录', [
        field.text('name', '处理人', one.settledBy?.name ?? '待处理'),
        field.text('Result', '处理状态', one.result === '已同意' ? '通过' : one.result && '退回'),
        field.text('DisposeRemark', '处理意见', one.remark),
      ]),
    ],
    cmdbuttons: [
      {
        dbname: 'dispose',
        title: one.result ? '修改' : '处理',
        url: `ComplaintDetail.ashx?ord=${one.id}&settle=1`,
      },
    ],
  });

const appeal: Page = (request) => {
  const { company, query, command } = request;
  const one = request.named(appeals(company)) ?? refuse('该申诉已被删除');
  if (!query.has('settle')) return details(request, one);
  if (command !== 'SysBillSave') return settling(request, one);
  one.result = request.number('TreatmentStatus') === 1 ? '已同意' : '已驳回';
  one.remark = request.text('Remark');
  one.settledBy = company.managers[0]!;
  return callback(request, {});
};

export const pages: Pages = {
  [`${folder}ComplaintList.ashx`]: list,
  [`${folder}ComplaintDetail.ashx`]: appeal,
};

export const entries: Entry[] = [{ title: '待处理申诉', ico: 'message', url: `${folder}ComplaintList.ashx` }];

export const english = {
  处理申诉: 'Settle the appeal',
  处理状态: 'Decision',
  处理意见: 'Remark',
  处理记录: 'How it was settled',
  处理人: 'Settled by',
  应打卡时间: 'Due at',
  考勤班次: 'Shift',
  该申诉已被删除: 'This appeal has been deleted',
};

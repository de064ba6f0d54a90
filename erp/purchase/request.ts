import { randomUUID } from 'node:crypto';
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { OrderLine } from '../company/orders.ts';
import { callback, done, form } from '../framework/answers.ts';
import { type DetailColumn, detailList, formSign, OpenLines } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { type Page, type PageRequest, refuse } from '../framework/page.ts';
import { computes, lineColumns, readLines } from './lines.ts';
import { type OpenOrder, openOrder, remember } from './open-order.ts';
import { reviewers, sheet } from './submit.ts';

/** Requests for goods name some columns of orders their own way. */
const names: Record<string, string | undefined> = {
  num1: 'Num1',
  priceAfterDiscountTax: 'Price1',
  money1: 'Money1',
};

const columns = lineColumns.map((column): DetailColumn<OrderLine> => {
  const dbname = names[column.header.dbname ?? ''];
  return dbname ? { ...column, header: { ...column.header, dbname, ...computes(dbname) } } : column;
});

const inOrdersWords = (text: string) =>
  Object.entries(names).reduce((renamed, [own, name]) => renamed.replace(name!, own), text);

/** The form on which an employee asks for goods. Those who are to agree are chosen when it is saved. */
export const requestForm: Page = (request) => {
  if (!request.command) return openPage(request);
  const opened = openOrder(request, formSign(request));
  const { lines } = opened;
  lines.take(readLines(inOrdersWords(request.text('yugoulist')), lines.lines, request.company), request);
  switch (request.command) {
    case 'SYSBillFieldCallBack':
      return callback(request, { newbill: { groups: [details(opened)] } });
    case 'sys.listview.handlebtnclick':
      lines.remove(request.number('keyfieldvalue'));
      return callback(request, { scripttext: '' });
    case 'SysBillMobileShowMoreEditPage':
      return refuse('数量可在明细上直接修改');
    case 'SysBillSave':
      return save(opened, request);
    default:
      return refuse('不支持该操作');
  }
};

function openPage(request: PageRequest): PageDocument {
  const opened: OpenOrder = { version: 0, lines: new OpenLines<OrderLine>(randomUUID(), []) };
  remember(request, opened);
  return form(request, {
    title: '预购添加',
    value: '',
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '预购主题', '', required),
        field.date('date1', '需求日期', day(7), required),
        field.lines('intro', '用途说明', ''),
        field.hidden('formsign', opened.lines.sign),
      ]),
      details(opened),
    ],
    tools: [{ dbname: 'bill.doscan', cmdkey: 'bill.doscan', title: '扫一扫', ico: 'scan' }],
  });
}

const details = ({ lines }: OpenOrder): Group =>
  field.group('details', '预购明细', [detailList('yugoulist', '预购明细', columns, lines)]);

function save({ lines: { lines } }: OpenOrder, request: PageRequest): PageDocument {
  if (!request.text('title')) refuse('请填写预购主题');
  if (!lines.length) refuse('请添加预购明细');
  if (lines.some(({ quantity }) => !(quantity > 0))) refuse('数量必须大于0');
  if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request));
  if (!request.text('reviewers')) refuse('请选择审批人');
  return done(request, '提交成功');
}

/** The production orders of the company, as `/?open=sysn/view/producev2/ManuOrders/MobileManuOrdersList.ashx` lists them. */
import type { ListView, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { listPage } from '../framework/list.ts';
import type { Page, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { progress, stateOf } from './lists.ts';

const rows = listPage<WorkOrder>({
  title: '生产订单',
  rows: ({ company }) => company.workOrders,
  search: ({ code, product }) => [code, product.title],
  columns: [
    { dbname: 'title', caption: '订单主题', value: ({ product }) => `${product.title}生产订单` },
    { dbname: 'state', caption: '订单状态', value: (order) => stateOf(progress(order)) },
    { dbname: 'num', caption: '生产数量', value: ({ quantity }) => quantity },
    { dbname: 'date', caption: '完工日期', value: ({ id }) => day(id * 7) },
    { dbname: 'OrdID', value: ({ id }) => id },
  ],
});

/** The list as a whole says where a row leads. */
const orders: Page = (request) => {
  const answer = rows(request) as PageDocument | ListView;
  const ui = { mobilerowurl: '../../produce/ProductionOrderProgressDetail.ashx?ord=@ordid' };
  if ('body' in answer) Object.assign(answer.body.report!.listview!, { ui });
  return answer;
};

const list = 'sysn/view/producev2/ManuOrders/MobileManuOrdersList.ashx';

export const pages: Pages = { [list]: orders };

export const entries: Entry[] = [{ title: '生产订单', ico: 'project', url: list }];

export const english = { 生产订单: 'Production orders', 订单主题: 'Subject', 订单状态: 'Status' };

/** What is being produced: the orders, their dispatches to workshops, and how far each process is. */
import type { Process, WorkOrder } from '../company/work-orders.ts';
import { day } from '../company/dates.ts';
import { places } from '../framework/answers.ts';
import { type Column, listPage, placed } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { folder, openQuantity, type Step, steps } from './process-reports.ts';
import { openCheck } from './report-details.ts';
import { givenOut } from './process-tasks.ts';
import { detailsOf } from './task-assignment.ts';

const orders = ({ company }: PageRequest): WorkOrder[] => company.workOrders;

/** The part of a quantity that is done, from 0 to 1. */
const share = ({ quantity }: WorkOrder, { good }: Process) => good / quantity;
export const progress = (order: WorkOrder) =>
  order.processes.reduce((sum, process) => sum + share(order, process), 0) / order.processes.length;

export const stateOf = (done: number) => (done === 0 ? '未开始' : done < 1 ? '生产中' : '已完成');
const states = ['未开始', '生产中', '已完成'];

const product: Column<WorkOrder> = {
  dbname: 'product',
  caption: '派工产品',
  value: ({ product }) => product.title,
};
const searched = ({ code, product }: WorkOrder) => [code, product.title];

const assignments: Page = (request) => {
  const counts = Object.fromEntries(
    states.map((state) => [
      state,
      orders(request).filter((order) => stateOf(progress(order)) === state).length,
    ]),
  );
  return listPage<WorkOrder>({
    title: '派工单',
    rows: orders,
    link: `${detailsOf}?ord={@id}`,
    search: searched,
    filters: [
      {
        dbname: 'SCStatus',
        title: '派工状态',
        value: (order) => states.indexOf(stateOf(progress(order))),
        options: states.map((n, v) => ({ n, v })),
      },
    ],
    columns: [
      { dbname: 'title', caption: '主题', value: ({ product }) => `${product.title}派工` },
      { dbname: 'code', caption: '派工编号', value: ({ code }) => code },
      product,
      { dbname: 'num', caption: '派工数量', value: ({ quantity }) => quantity },
      { dbname: 'state', caption: '派工状态', value: (order) => stateOf(progress(order)) },
      { dbname: 'ScStatus', value: () => '', more: { defvalue: JSON.stringify([counts]) } },
      { dbname: 'UnitName', value: ({ product }) => product.unit },
      { dbname: 'IsHasWFP', value: () => 1 },
      { dbname: 'wgl', value: (order) => Math.round(progress(order) * 100) },
      {
        dbname: 'WPName',
        value: (order) =>
          JSON.stringify(
            order.processes.map((process) => ({
              WPName: process.title,
              Wgl: Math.round(share(order, process) * 100),
              isYq: 0,
            })),
          ),
      },
      { dbname: 'UrgentType', value: ({ id }) => (id === 1 ? '1' : '0') },
      { dbname: 'id', value: ({ id }) => id },
    ],
  })(request);
};

const tasks = listPage<Step>({
  title: '工序任务',
  rows: steps,
  search: ({ order, process }) => [process.title, ...searched(order)],
  columns: placed<Step>({
    0: { dbname: 'title', caption: '工序主题', value: ({ process }) => process.title },
    1: {
      dbname: 'order',
      caption: '派工单',
      value: ({ order }) => order.code,
      more: { mobileui: { linkurl: `${folder}ProcessReport_Mobile.ashx?process={@id}` } },
    },
    2: { dbname: 'state', caption: '状态', value: ({ order, process }) => stateOf(share(order, process)) },
    3: { dbname: 'product', caption: '生产产品', value: ({ order }) => order.product.title },
    4: { dbname: 'model', caption: '产品型号', value: ({ order }) => order.product.model },
    5: { dbname: 'open', caption: '待汇报数量', value: openQuantity },
    6: { dbname: 'good', caption: '合格数量', value: ({ process }) => process.good },
    7: { dbname: 'scrap', caption: '报废数量', value: ({ process }) => process.scrap },
    8: {
      dbname: 'check',
      caption: '物料核验',
      value: () =>
        '<input type="button" value="核验" url="../../produce/pages/Material/MobileMaterialCheck.ashx">',
    },
    9: {
      dbname: 'buttons',
      caption: '按钮列',
      value: (step, request) => {
        const button = (text: string, page: string) =>
          `<input type="button" value="${text}" url="${page}_Mobile.ashx?process=${step.process.id}">`;
        return [
          openQuantity(step) > 0 ? button('汇报', 'ProcessReport') : '',
          givenOut(request, step.process) < step.order.quantity ? button('分配', 'AddProcedureTask') : '',
        ].join('');
      },
    },
    10: { dbname: 'id', value: ({ process }) => process.id },
  }),
});

const summary = listPage<Step>({
  title: '工序汇报汇总',
  tools: [{ dbname: 'check', title: '批量审核', url: 'ProcessReportCheckBatch.ashx' }],
  rows: (request) =>
    steps(request).filter(({ process }) => process.good + process.rework + process.scrap > 0),
  search: ({ order, process }) => [process.title, ...searched(order)],
  columns: placed<Step>({
    0: { dbname: 'title', caption: '汇报主题', value: ({ process }) => process.title },
    1: {
      dbname: 'order',
      caption: '派工单',
      value: ({ order }) => order.code,
      more: { mobileui: { linkurl: `${folder}ProcessReportDetail_Mobile.ashx?process={@id}` } },
    },
    2: { dbname: 'good', caption: '合格数量', value: ({ process }) => process.good.toFixed(places.number) },
    3: {
      dbname: 'rework',
      caption: '返工数量',
      value: ({ process }) => process.rework.toFixed(places.number),
    },
    4: { dbname: 'scrap', caption: '报废数量', value: ({ process }) => process.scrap.toFixed(places.number) },
    // The ninth cell tells the client which rows are ticked.
    8: { dbname: 'id', value: ({ process }) => process.id },
  }),
});

const progressList = listPage<WorkOrder>({
  title: '生产订单进度',
  rows: orders,
  search: searched,
  link: 'ProductionOrderProgressDetail.ashx?ord={@id}',
  columns: [
    { dbname: 'title', caption: '主题', value: ({ product }) => `${product.title}生产订单` },
    { dbname: 'state', caption: '状态', value: (order) => stateOf(progress(order)) },
    { dbname: 'num', caption: '生产数量', value: ({ quantity }) => quantity },
    { dbname: 'date', caption: '完工日期', value: ({ id }) => day(id * 7) },
    { dbname: 'done', caption: '生产进度(%)', value: (order) => Math.round(progress(order) * 100) },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

const view = 'sysn/view/';

export const pages: Pages = {
  [`${view}producev2/WorkAssign/MobileWorkAssignList.ashx`]: assignments,
  [`${folder}ProcedureProgresTaskList_Mobile.ashx`]: tasks,
  [`${folder}ProcessReportList_Summary_Mobile.ashx`]: (request) =>
    request.command === 'ReportBatchHandle' ? openCheck(request) : summary(request),
  [`${view}produce/ProductionOrderProgressList.ashx`]: progressList,
};

export const entries: Entry[] = [
  { title: '派工单', ico: 'staff', url: 'sysn/view/producev2/WorkAssign/MobileWorkAssignList.ashx' },
  {
    title: '工序任务',
    ico: 'task',
    url: 'sysn/view/produceV2/ProcedureProgres/ProcedureProgresTaskList_Mobile.ashx',
  },
  {
    title: '工序汇报汇总',
    ico: 'analysis',
    url: 'sysn/view/produceV2/ProcedureProgres/ProcessReportList_Summary_Mobile.ashx',
  },
  { title: '生产订单进度', ico: 'attendance', url: 'sysn/view/produce/ProductionOrderProgressList.ashx' },
];

export const english = {
  工序任务: 'Process tasks',
  工序汇报汇总: 'Reported work',
  生产订单进度: 'Progress of production orders',
  汇报主题: 'Subject of the report',
  派工编号: 'Number of the dispatch',
  派工产品: 'Dispatched product',
  派工数量: 'Dispatched quantity',
  派工状态: 'State of the dispatch',
  未开始: 'not started',
  生产中: 'in production',
  生产数量: 'Quantity',
  核验: 'Check',
  完工日期: 'Finished on',
  生产进度: 'Production progress',
  '生产进度(%)': 'Progress (%)',
  工序总进度: 'All processes',
  汇报: 'Report',
  分配: 'Assign',
};

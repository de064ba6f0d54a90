/** What is to be inspected in production, and what has been. */
import type { ProductionCheck } from '../company/production-checks.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { places } from '../framework/answers.ts';
import { listPage, placed } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type Kind, processes, type Task, workOrders } from './production.ts';

const isOf = ({ process }: { process?: object }, kind: Kind) => Boolean(process) === (kind === processes);

const checksOf = ({ company }: PageRequest, kind: Kind) =>
  company.productionChecks.filter((check) => isOf(check, kind));

const photo = ({ order }: { order: WorkOrder }, request: PageRequest) =>
  request.address(`pictures/${order.product.shape}.svg`);

const tasks = (title: string, kind: Kind): Page =>
  listPage<Task>({
    title,
    rows(request) {
      const done = checksOf(request, kind);
      return kind
        .tasks(request.company.workOrders)
        .filter(({ order, process }) => !done.some((one) => one.order === order && one.process === process));
    },
    search: ({ title, order }) => [title, order.product.title],
    columns: placed<Task>({
      0: { dbname: 'photo', caption: '头像', value: photo },
      1: { dbname: 'title', caption: '任务主题', value: ({ title }) => title },
      2: { dbname: 'state', caption: '状态', value: () => '待质检' },
      3: { dbname: 'order', caption: '派工单', value: ({ order }) => order.code },
      4: { dbname: 'product', caption: '生产产品', value: ({ order }) => order.product.title },
      5: { dbname: 'model', caption: '产品型号', value: ({ order }) => order.product.model },
      6: { dbname: 'num', caption: '数量', value: ({ order }) => order.quantity },
      7: {
        dbname: 'buttons',
        caption: '按钮列',
        value: ({ id }) => `<input type="button" value="质检" url="${kind.page}.ashx?task=${id}">`,
      },
    }),
  });

function stateOf({ isApproved, rework, scrap }: ProductionCheck): string {
  const decision = isApproved ? '审批通过' : '审批退回';
  return `${isApproved === undefined ? '待审批' : decision}|${rework + scrap ? '不合格' : '合格'}`;
}

const approve = ({ id, isApproved }: ProductionCheck) =>
  isApproved === undefined ? JSON.stringify([{ text: '审批', url: `MobileApprovalQC.ashx?ord=${id}` }]) : '';

const checks = (title: string, kind: Kind): Page =>
  listPage<ProductionCheck>({
    title,
    rows: (request) => checksOf(request, kind).toReversed(),
    search: ({ code, order }) => [code, order.code, order.product.title],
    columns: placed<ProductionCheck>({
      0: { dbname: 'photo', caption: '头像', value: photo },
      1: {
        dbname: 'title',
        caption: '质检主题',
        value: ({ order, process }) => `${process?.title ?? order.product.title}（${order.code}）`,
      },
      2: { dbname: 'code', caption: '质检编号', value: ({ code }) => code },
      3: { dbname: 'state', caption: '状态', value: stateOf },
      4: { dbname: 'num', caption: '质检数量', value: ({ tested }) => tested.toFixed(places.number) },
      5: { dbname: 'passed', caption: '合格数量', value: ({ passed }) => passed.toFixed(places.number) },
      6: { dbname: 'date1', caption: '质检日期', value: ({ date }) => date },
      7: { dbname: 'extBtn', caption: 'extBtn', value: approve, more: { dbtype: 'none' } },
    }),
  });

export const pages: Pages = {
  [`${processes.folder}MobileQCTaskList.ashx`]: tasks('工序质检任务', processes),
  [`${processes.folder}MobileQCList.ashx`]: checks('工序质检单', processes),
  [`${workOrders.folder}MobileOneSelfQualityTestingTaskList.ashx`]: tasks('派工质检任务', workOrders),
  [`${workOrders.folder}MobileQualityWorkOrderList.ashx`]: checks('派工质检单', workOrders),
};

export const entries: Entry[] = [
  {
    title: '工序质检任务',
    ico: 'production',
    url: 'sysn/view/produceV2/QualityControl/Procedure/MobileQCTaskList.ashx',
  },
  {
    title: '工序质检单',
    ico: 'draft',
    url: 'sysn/view/produceV2/QualityControl/Procedure/MobileQCList.ashx',
  },
  {
    title: '派工质检任务',
    ico: 'project',
    url: 'sysn/view/produceV2/QualityControl/WorkOrder/MobileOneSelfQualityTestingTaskList.ashx',
  },
  {
    title: '派工质检单',
    ico: 'stocktaking',
    url: 'sysn/view/produceV2/QualityControl/WorkOrder/MobileQualityWorkOrderList.ashx',
  },
];

/**
 * Finished work on processes is reported. `/?open=sysn/view/produceV2/ProcedureProgres/ProcessReportScanf_Mobile.ashx`
 * opens a new report, for which process and worker can be scanned.
 */
import type { Field, Group } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { type Process, processCode, workerCode, type WorkOrder } from '../company/work-orders.ts';
import { call, callWith, changes, places, run, saveButton } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { codePage, formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { toolFields } from './process-tools.ts';
import { addReport, rules, workersNamed } from './reported-work.ts';

export const folder = 'sysn/view/produceV2/ProcedureProgres/';

export interface Step {
  order: WorkOrder;
  process: Process;
}

export const steps = ({ company }: PageRequest): Step[] =>
  company.workOrders.flatMap((order) => order.processes.map((process) => ({ order, process })));

export const stepOf = (request: PageRequest, id: number): Step =>
  steps(request).find(({ process }) => process.id === id) ?? refuse('请选择工序');

/** The step that the address of a report names. */
const stepIn = (request: PageRequest) => stepOf(request, Number(request.query.get('process')));

const stepTitle = ({ order, process }: Step) => `${process.title}（${order.code}）`;

const addingButtons = (word: string) => field.addingButtons(word, { dbname: 'ScanfButtonHtml' });

const scan = (action: string) => ({ remark: `<img onclick="${action}(this)">` });

const openReport = (request: PageRequest, process: number, worker: string) =>
  run(
    request,
    call('app.OpenUrl', `${folder}ProcessReport_Mobile.ashx?process=${process}&worker=${worker}`),
    call('ui.close'),
  );

const newReport = formPage({
  open(request) {
    const offered = steps(request).map((step) => ({ id: step.process.id, title: stepTitle(step) }));
    const { id, name } = request.company.user;
    const staff = '../../../../sysn/view/office/staff/StaffTree.ashx';
    return {
      title: '工序汇报',
      uistatetext: '添加',
      tools: [saveButton('下一步')],
      groups: [
        field.group('base', '汇报信息', [
          field.select('process', '工序', '', field.options(offered), {
            ...required,
            ...scan('getIntoGXScanfPage'),
          }),
          field.link('CateName', '生产人员', { id, title: name }, staff, {
            ...required,
            ...scan('getIntoRYScanfPage'),
          }),
        ]),
        field.group('plans', '工序计划', [addingButtons('00')]),
      ],
    };
  },
  changed: (request) => openReport(request, request.number('wfpaid'), request.text('CateName')),
  save: (request) =>
    openReport(request, stepOf(request, request.number('process')).process.id, request.text('CateName')),
});

const plans = listPage<Step>({
  title: '工序计划',
  rows: steps,
  search: ({ order, process }) => [order.code, order.product.title, process.title],
  columns: [
    { dbname: 'title', caption: '工序主题', value: ({ process }) => process.title },
    { dbname: 'order', caption: '派工单', value: ({ order }) => order.code },
    { dbname: 'product', caption: '生产产品', value: ({ order }) => order.product.title },
    { dbname: 'ID', value: ({ process }) => process.id },
  ],
});

/** How much of a step is still to report. */
export const openQuantity = ({ order, process }: Step): number =>
  order.quantity - process.good - process.rework - process.scrap;

const quantity = (dbname: string, title: string): DetailColumn<Step & { id: number }> => ({
  header: { dbname, title, uitype: 'numberbox', display: 'editable', cansave: 1, nshow: true, numbit: 2 },
  cell: () => 0,
  shown: true,
});

const columns: DetailColumn<Step & { id: number }>[] = [
  { header: { dbname: 'id', title: '', cansave: 1 }, cell: ({ id }) => id },
  {
    header: { dbname: 'title', title: '工序', uitype: 'textbox', display: 'readonly', nshow: true },
    cell: ({ process }) => process.title,
    shown: true,
  },
  {
    header: { dbname: 'open', title: '待汇报数量', uitype: 'textbox', display: 'readonly', nshow: true },
    cell: (step) => openQuantity(step).toFixed(places.number),
    shown: true,
  },
  quantity('hgNum', '合格数量'),
  quantity('fgNum', '返工数量'),
  quantity('bfNum', '报废数量'),
];

/** Those who have done the work together share its wages. */
function workerFields({ company }: PageRequest, ids: string, rule: number): Field[] {
  const workers = workersNamed(company, ids);
  const chosen = { id: ids, title: workers.map(({ name }) => name).join(',') };
  const isShared = workers.length > 1;
  return [
    field.link('CateName', '生产人员', chosen, '../../office/staff/StaffChoice.ashx', {
      ...required,
      ...field.tells('OnCateidCallBack'),
    }),
    field.hidden('Cateid', ids),
    field.select('WageShareRole', '工资分摊', rule, field.choices(rules), {
      visible: isShared,
      nshow: isShared,
    }),
  ];
}

function reportGroups(request: PageRequest, step: Step): Group[] {
  const { order, process } = step;
  const workers = request.text('Cateid') || request.query.get('worker') || request.company.user.id;
  return [
    field.group('base', '汇报信息', [
      field.text('workassignTitle', '派工单', order.code, readonly),
      field.text('product', '生产产品', `${order.product.title} × ${order.quantity}`, readonly),
      field.hidden('wfpaid', process.id),
      field.hidden('taskId', 0),
      ...workerFields(request, String(workers), request.number('WageShareRole') || 1),
      field.date('ExecDate', '完成日期', day(0), required),
      field.field('htmlfield', 'wTimeHtml', '工时', '', {
        children: [field.text('Wtime', '', '', readonly)],
      }),
      ...toolFields(process),
    ]),
    field.group('processes', '工序明细', [
      detailList(
        'ProcessInfoListView',
        '工序明细',
        columns,
        new OpenLines('', [{ ...step, id: process.id }]),
      ),
      addingButtons(''),
    ]),
  ];
}

type Reported = Record<string, string>;

const reported = (request: PageRequest): Reported[] => readList(request.text('ProcessInfoListView'));
const total = (row: Reported) => Number(row.hgNum) + Number(row.fgNum) + Number(row.bfNum);

/** The step after the last one that the report has. */
function nextStep(request: PageRequest): Step {
  const ids = reported(request).map(({ id }) => Number(id));
  const { order } = stepOf(request, Math.max(...ids));
  const process = order.processes.find(({ id }) => id > Math.max(...ids)) ?? refuse('该派工单没有更多工序');
  return { order, process };
}

function submit(request: PageRequest) {
  const rows = reported(request);
  for (const row of rows) {
    const step = stepOf(request, Number(row.id));
    if (!(total(row) > 0)) return refuse(`请填写汇报数量：${step.process.title}`);
    if (total(row) > openQuantity(step)) return refuse(`汇报数量超过待汇报数量：${step.process.title}`);
  }
  for (const row of rows) {
    const quantities = { good: Number(row.hgNum), rework: Number(row.fgNum), scrap: Number(row.bfNum) };
    const { process } = stepOf(request, Number(row.id));
    const workers = workersNamed(request.company, request.text('Cateid'));
    addReport(request.company, { process, workers, ...quantities }, request.number('WageShareRole') || 1);
  }
  return '汇报成功';
}

const report = formPage({
  open: (request) => ({
    title: '工序汇报',
    uistatetext: '修改',
    tools: [saveButton('提交汇报')],
    groups: reportGroups(request, stepIn(request)),
  }),
  changed(request) {
    if (request.event === 'OnAddRowClick') {
      const step = nextStep(request);
      const rows = {
        headers: columns.map(({ header }) => ({ name: header.dbname })),
        rows: [columns.map(({ cell }) => cell({ ...step, id: step.process.id }))],
      };
      return run(request, callWith('Bill.ListViewAddRows', { name: 'ProcessInfoListView' }, rows));
    }
    if (request.event === 'OnCateidCallBack') return changes(reportGroups(request, stepIn(request)), []);
    // Ten pieces take an hour.
    const pieces = reported(request).reduce((sum, row) => sum + total(row), 0);
    const time = pieces ? (pieces / 10).toFixed(1) : '';
    return run(request, `var __js_v_vr1="Wtime"`, `var __js_v_vr2=${JSON.stringify(time)}`);
  },
  save: submit,
});

export const pages: Pages = {
  [`${folder}ProcessReportScanf_Mobile.ashx`]: newReport,
  [`${folder}ProcedureProgresPlanList_Mobile.ashx`]: plans,
  [`${folder}ProcessReport_Mobile.ashx`]: report,
  [`${folder}GXScan.ashx`]: codePage('工序扫描', (request, code) => {
    const step = steps(request).find(({ process }) => processCode(process) === code);
    return (
      step && ['returnCkData', { id: step.process.id, name: stepTitle(step), WPName: step.process.title }]
    );
  }),
  [`${folder}RYScan.ashx`]: codePage('生产人员扫描', ({ company }, code) => {
    const worker = company.staff.find((one) => workerCode(one) === code);
    return worker && ['returnRYData', { id: worker.id, name: worker.name }];
  }),
};

export const entries: Entry[] = [
  {
    title: '工序汇报',
    ico: 'production',
    url: 'sysn/view/produceV2/ProcedureProgres/ProcessReportScanf_Mobile.ashx',
  },
];

export const english = {
  工序计划: 'Planned processes',
  工序主题: 'Subject of the process',
  工序明细: 'Process lines',
  提交汇报: 'Report',
  完成日期: 'Done on',
  该派工单没有更多工序: 'The work order has no further process',
  汇报成功: 'Reported successfully',
};

export const codes = ({ user, workOrders }: Company) => [
  ...workOrders.map(({ code, product }) => ({ code, title: `派工单：${product.title}` })),
  ...workOrders[0]!.processes.map((one) => ({ code: processCode(one), title: `工序：${one.title}` })),
  { code: workerCode(user), title: `生产人员：${user.name}` },
];

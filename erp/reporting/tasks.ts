/**
 * Tasks of production are given to people by scanning. `/?open=sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx`
 * opens the form: over the camera on a phone, on the whole screen of a terminal. Orders, processes, people and machines
 * have codes.
 */
import type { Group } from '../../src/shell/page-document.ts';
import type { Employee } from '../company/staff.ts';
import { processCode, workerCode, type WorkOrder } from '../company/work-orders.ts';
import { call, changes, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { type Step, steps } from '../production/process-reports.ts';
import { givenOut, machineCode, machines } from '../production/process-tasks.ts';
import { picker, takeTask, toolsOfTask } from '../production/task-assignment.ts';

const folder = 'sysn/view/producev2/procedureprogres/';

/** What the form knows by now. */
interface Held {
  order?: WorkOrder;
  step?: Step;
  worker?: Employee;
  machine?: (typeof machines)[number];
}

function groups(request: PageRequest, { order, step, worker, machine }: Held): Group[] {
  const rest = step ? step.order.quantity - givenOut(request, step.process) : 0;
  return [
    field.group('base', '派工信息', [
      field.text('WAtitle', '派工单', order?.code ?? '', { ...readonly, ...required }),
      field.text('product', '产品', order?.product.title ?? '', readonly),
      field.link('wpTitle', '工序', step?.process, '', {
        ...required,
        ...picker(`producev2/procedureprogres/Processes.ashx?order=@[WAtitle]`),
        ...field.tells('OnProcessChange'),
      }),
      field.hidden('iscontinue', 0),
    ]),
    {
      ...field.group('TaskAllocationGroup', '分配信息', [
        field.link(
          'CateID',
          '生产人员',
          worker && { id: worker.id, title: worker.name },
          '../../office/staff/StaffTree.ashx',
          required,
        ),
        field.link('MachineID', '设备', machine, '', {
          ...required,
          ...picker('producev2/Machine/MobileMachineChooseList.ashx?WCID=@[WorkCenterID]'),
        }),
        field.number('num1', '分配数量', rest || '', required),
        ...toolsOfTask(step?.process.id ?? 0),
        field.lines('intro', '备注', ''),
      ]),
      visible: Boolean(step),
    },
  ];
}

const taskFields = ['num1', 'ToolsJsonResult', 'ToolsHtml'];

const withStep = (request: PageRequest, step: Step) =>
  changes(groups(request, { order: step.order, step }), ['WAtitle', 'product', 'wpTitle', ...taskFields]);

function heldBy(request: PageRequest): Held {
  const order = request.company.workOrders.find(({ code }) => code === request.text('WAtitle'));
  const step = steps(request).find(({ process }) => process.id === request.number('wpTitle'));
  return { order, step };
}

function scan(request: PageRequest) {
  const code = request.text('__currcodetext');
  const { staff, workOrders } = request.company;
  const order = workOrders.find((one) => one.code === code);
  if (order) return changes(groups(request, { order }), ['WAtitle', 'product', 'wpTitle']);
  const step = steps(request).find(({ process }) => processCode(process) === code);
  if (step) return withStep(request, step);

  const held = heldBy(request);
  const worker = staff.find((one) => workerCode(one) === code);
  const machine = machines.find((one) => machineCode(one) === code);
  if (!worker && !machine) refuse('没有登记的条码');
  if (!held.step) refuse('请先添加派工单/返工单和工序');
  return changes(groups(request, { ...held, worker, machine }), [worker ? 'CateID' : 'MachineID']);
}

const allocation = formPage({
  open: (request) => ({ title: '任务分配', name: 'task-AppBillScanWindow', groups: groups(request, {}) }),
  changed: (request) => withStep(request, heldBy(request).step ?? refuse('请选择工序')),
  scan,
  save(request) {
    if (!(request.number('num1') > 0)) refuse('分配数量必须大于0');
    takeTask(request, heldBy(request).step ?? refuse('请选择工序'), request.number('num1'));
    if (!request.number('iscontinue')) return '分配成功';
    return run(
      request,
      call('ui.toast', '分配成功'),
      call('app.RefreshPage', 'restRefreshScanBillPage', 'ScanProcedureTask_Mobile.ashx'),
    );
  },
});

export const pages: Pages = {
  [`${folder}ScanProcedureTask_Mobile.ashx`]: allocation,
  [`${folder}Processes.ashx`]: listPage<Step>({
    title: '选择工序',
    rows: (request) => steps(request).filter(({ order }) => order.code === request.query.get('order')),
    search: ({ process }) => [process.title],
    columns: [
      { dbname: 'title', caption: '工序', value: ({ process }) => process.title },
      { dbname: 'code', caption: '工序编号', value: ({ process }) => processCode(process) },
      { dbname: 'ID', value: ({ process }) => process.id },
    ],
  }),
};

export const codes = () => machines.map((one) => ({ code: machineCode(one), title: `设备：${one.title}` }));

export const entries: Entry[] = [
  {
    title: '任务分配',
    ico: 'task',
    url: 'sysn/view/producev2/procedureprogres/ScanProcedureTask_Mobile.ashx',
  },
];

export const english = {
  派工信息: 'Work order',
  分配信息: 'Allocation',
  分配数量: 'Allocated quantity',
  分配成功: 'Allocated successfully',
  选择工序: 'Select a process',
  工序编号: 'Process number',
  分配数量必须大于0: 'The allocated quantity must be above 0',
};

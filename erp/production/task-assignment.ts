/**
 * A dispatch with its processes, and the form on which a part of one is given to someone. The list of dispatches leads
 * to them; `/?open=sysn/view/produceV2/ProcedureProgres/AddProcedureTask_Mobile.ashx?process=1` opens the form.
 */
import type { Process, WorkOrder } from '../company/work-orders.ts';
import { form, places } from '../framework/answers.ts';
import { info, listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { inMarkup } from '../framework/language.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { folder, type Step, steps } from './process-reports.ts';
import { givenOut, machines, type Task, tasksFor } from './process-tasks.ts';
import { toolsButton } from './process-tools.ts';

/**
 * Shows a dispatch and gives out parts of its processes as tasks. The details page sets what is
 * given out of a process beside what is left, and links to the form while something is left. The
 * form finds its process by the address, both when opened and when saved, and takeTask checks the
 * entry before adding a task to the list from tasksFor. Both pages count with givenOut, so the
 * rest is worked out anew for each request.
 */
const page = 'AddProcedureTask_Mobile.ashx';

/** The fields with which tools are assigned. Their page learns for which work centre and machine. */
export const toolsOfTask = (process: number | string) => [
  field.hidden('ToolsJsonResult', ''),
  field.composite('ToolsHtml', '用具', [
    field.link(
      'BtnAppointTools',
      '指定用具',
      undefined,
      '',
      toolsButton(`${process}&WCID=&MLIDs=`) as object,
    ),
    field.text('ToolsStatus', '用具状态', '未指定', readonly),
  ]),
];

/** The task that a form holds; refuses what is wrong with it. */
export function takeTask(request: PageRequest, { order, process }: Step, quantity: number): void {
  // Only the first of several ids counts: "12,15" gives 12. An empty text is looked up as 0.
  const [worker] = request.text('CateID').split(',').map(Number);
  const employee = request.company.staff.find(({ id }) => id === worker) ?? refuse('请选择生产人员');
  const machine = machines.find(({ id }) => id === request.number('MachineID')) ?? refuse('请选择设备');
  // A centre of 0 skips the comparison; any other must be the one that the machine belongs to.
  const centre = request.number('WorkCenterID');
  if (centre && machine.centre !== centre) refuse('该设备不属于所选工作中心');
  // The whole rest may be given out: with 100 ordered and 70 assigned, 30 passes and 31 is
  // refused. It is counted again here, since it may have shrunk after the form was opened.
  if (quantity > order.quantity - givenOut(request, process)) refuse('分配数量超过未分配数量');
  // The push changes this list itself, so it comes after the last refusal and a refused form adds
  // nothing. The new id is 1000 above the highest one of the process: 7 and 1007 are followed by
  // 2007. Of the tools only their number is kept.
  const tasks = tasksFor(request, process);
  tasks.push({
    id: Math.max(...tasks.map(({ id }) => id)) + 1000,
    worker: { id: employee.id, title: employee.name },
    machine: machine.id,
    quantity,
    tools: request.json<unknown[]>('ToolsJsonResult')?.length ?? 0,
  });
}

const stepOf = (request: PageRequest): Step =>
  steps(request).find(({ process }) => process.id === Number(request.query.get('process'))) ??
  refuse('请选择工序');

/** A page on which a field is chosen, by its path below the folder of all pages. */
export const picker = (address: string) => {
  const callback = `url:../../${address}`;
  return { autocomplete: { keyevent: { callback }, barevent: { callback } } } as object;
};

/**
 * The process is named in the address and in no field, so a form must be saved to the address it
 * was opened with.
 */
const assignment = formPage({
  open(request) {
    const { order, process } = stepOf(request);
    // Also the quantity entered at first, so a form saved with it unchanged gives out all that is
    // left.
    const rest = order.quantity - givenOut(request, process);
    return {
      title: '工序任务分配',
      groups: [
        field.group('base', '工序信息', [
          field.text('WAtitle', '派工单', order.code, readonly),
          field.text('product', '生产产品', `${order.product.title} × ${order.quantity}`, readonly),
          field.text('wpTitle', '工序', process.title, readonly),
          field.text('rest', '未分配数量', rest.toFixed(places.number), readonly),
        ]),
        field.group('task', '分配信息', [
          field.link('CateID', '生产人员', undefined, '../../office/staff/StaffTree.ashx', required),
          field.link('WorkCenterID', '工作中心', undefined, '', {
            ...required,
            ...picker('produce/Pages/WorkCenter/WorkCenterSelectList.ashx'),
          }),
          field.link('MachineID', '设备', undefined, '', {
            ...required,
            ...picker('producev2/Machine/MobileMachineChooseList.ashx?WCID=@[WorkCenterID]'),
          }),
          field.number('Num', '分配数量', rest, required),
          ...toolsOfTask(process.id),
        ]),
      ],
    };
  },
  save(request) {
    takeTask(request, stepOf(request), request.number('Num'));
    return '分配成功';
  },
});

/** Such a column stands over the others. */
const heading = { mobileui: { hidetitle: 1 } };

/**
 * Machines are looked up by id without a check, so each task must name one that is in machines;
 * takeTask sees to that for those it adds. A task with 0 tools shows an empty text.
 */
const details: Page = (request) => {
  const order: WorkOrder = request.named(request.company.workOrders) ?? refuse('该派工单已被删除');
  const amount = (quantity: number) => quantity.toFixed(places.number) + order.product.unit;
  const rest = (process: Process) => order.quantity - givenOut(request, process);
  // One list for all processes, in their order. Each task is copied to carry its process, which
  // the table shows, and the stored ones stay as they are.
  const tasks = order.processes.flatMap((process) =>
    tasksFor(request, process).map((task) => ({ ...task, process })),
  );
  return form(request, {
    title: '生产派工详情',
    uistate: 'details',
    value: order.id,
    groups: [
      field.group('base', '派工信息', [
        field.text('title', '派工主题', `${order.product.title}派工`),
        field.text('code', '派工编号', order.code),
        field.text('product', '派工产品', order.product.title),
        field.text('num', '派工数量', amount(order.quantity)),
      ]),
      field.group('processes', '工序计划', [
        listToRead<Process>(
          'processes',
          [
            info('process', '工序', ({ title }) => title, heading),
            info('given', '已分配数量', (process) => amount(givenOut(request, process))),
            info('rest', '未分配数量', (process) => amount(rest(process))),
            info('assign', '操作', (process) =>
              rest(process) > 0
                ? `<u url="../../produceV2/ProcedureProgres/${page}?process=${process.id}">${inMarkup(request, '分配任务')}</u>`
                : '',
            ),
          ],
          order.processes,
        ),
      ]),
      field.group('tasks', '工序任务', [
        listToRead<Task & { process: Process }>(
          'tasks',
          [
            info('process', '工序', ({ process }) => process.title, heading),
            info('worker', '生产人员', ({ worker }) => worker.title),
            info('machine', '设备', ({ machine }) => machines.find(({ id }) => id === machine)!.title),
            info('num', '分配数量', ({ quantity }) => amount(quantity)),
            info('tools', '用具', ({ tools }) => tools || ''),
          ],
          tasks,
        ),
      ]),
    ],
  });
};

export const detailsOf = 'MobileWorkAssignDetail.ashx';

/**
 * The link in details climbs two folders from the first address and descends to the second, so
 * moving either page means changing that link.
 */
export const pages: Pages = {
  [`sysn/view/producev2/WorkAssign/${detailsOf}`]: details,
  [folder + page]: assignment,
};

export const english = {
  '不可低于下限:下限为0': ' must be above 0',
  生产派工详情: 'Dispatch details',
  派工主题: 'Subject of the dispatch',
  工序任务分配: 'Assign a task',
  工序信息: 'Process',
  分配任务: 'Assign',
  已分配数量: 'Assigned',
  未分配数量: 'Still to assign',
  请选择生产人员: 'Select a worker',
  请选择设备: 'Select a machine',
  该设备不属于所选工作中心: 'The machine is not in this work centre',
  分配数量超过未分配数量: 'More is assigned than there is left',
};

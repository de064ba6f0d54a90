/**
 * Finished work is reported by scanning the order, its processes and the workers.
 * `/?open=sysn/view/produceV2/ProcedureProgres/ProcessReportScanfReport_Mobile.ashx` opens the report.
 */
import type { Group } from '../../src/shell/page-document.ts';
import { processCode, workerCode } from '../company/work-orders.ts';
import { call, changes, run, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { scanOrder } from './order-reports.ts';
import { folder, openQuantity, type Step, steps } from '../production/process-reports.ts';

/** The form; without a process there is nothing to fill in. */
function groups({ company }: PageRequest, step?: Step, worker = company.user.id): Group[] {
  const processes = step?.order.processes ?? [];
  const members = company.staff.map(({ id, name }) => ({ id, title: name }));
  const shown = { visible: Boolean(step), nshow: Boolean(step) };
  const quantity = (name: string, title: string) => field.number(name, title, step ? 0 : '', shown);
  return [
    field.group('base', '汇报信息', [
      field.text('workassignTitle', '派工单', step?.order.code ?? '', { ...readonly, ...shown }),
      field.select('wpTitle', '工序', step?.process.id ?? '', field.options(processes), {
        ...required,
        ...tells('OnProcessChange'),
        ...shown,
      }),
      field.text('open', '待汇报数量', step ? openQuantity(step) : '', { ...readonly, ...shown }),
      field.select('CateName', '生产人员', step ? worker : '', field.options(members), {
        ...required,
        ...shown,
      }),
      quantity('hgNum', '合格数量'),
      quantity('fgNum', '返工数量'),
      quantity('bfNum', '报废数量'),
      { dbname: 'sumArea', uitype: 'htmlfield', ...shown },
      field.hidden('callctrl', ''),
      field.hidden('callctrldata', ''),
    ]),
  ];
}

const names = ['workassignTitle', 'wpTitle', 'open', 'CateName', 'hgNum', 'fgNum', 'bfNum', 'sumArea'];
const changesFor = (request: PageRequest, step?: Step) => changes(groups(request, step), names);

const stepIn = (request: PageRequest) =>
  steps(request).find(({ process }) => process.id === request.number('wpTitle'));

function save(request: PageRequest) {
  const step = stepIn(request) ?? refuse('请选择工序');
  const [good, rework, scrap] = ['hgNum', 'fgNum', 'bfNum'].map((name) => request.number(name));
  const sum = good! + rework! + scrap!;
  if (!(sum > 0)) refuse('请填写汇报数量');
  if (sum > openQuantity(step)) refuse('汇报数量超过待汇报数量');
  step.process.good += good!;
  step.process.rework += rework!;
  step.process.scrap += scrap!;
  return run(request, call('ui.toast', '保存成功'));
}

function next(request: PageRequest): Step | undefined {
  const step = stepIn(request);
  if (!step || request.text('callctrldata') !== '汇报下道工序') return step;
  const process = step.order.processes.find(({ id }) => id > step.process.id);
  return process && { order: step.order, process };
}

const report = formPage({
  open: (request) => ({ title: '扫码汇报', groups: groups(request), tools: [saveButton('提交')] }),
  changed(request) {
    if (request.event === 'OnProcessChange') return changesFor(request, stepIn(request));
    return request.text('callctrl') === 'gotoNextProcess' ? changesFor(request, next(request)) : {};
  },
  save,
});

/** Sets a field. What it posts has a name of its own, beside that of what it shows. */
const take = (name: string, value: number) => `$('#${name}').val('${value}')`;

/** The report by work order takes the codes of orders alone. */
const isByOrder = ({ query }: PageRequest) => query.has('isWA');

const start = formPage({
  open(request) {
    const TipMsg = isByOrder(request) ? '请扫派工单码' : '请扫派工单码、工序码或人员码';
    return { title: '扫码汇报', groups: [], script: `ScanfItem=${JSON.stringify({ TipMsg })}` };
  },
  scan(request) {
    if (isByOrder(request)) return scanOrder(request);
    const code = request.text('__currcodetext');
    const worker = request.company.staff.find((one) => workerCode(one) === code);
    if (worker)
      return run(request, take('CateName', worker.id), take('CateName_h', worker.id), call('ui.close'));
    const found = steps(request).filter(({ order, process }) =>
      [order.code, processCode(process)].includes(code),
    );
    const step = found.find((one) => openQuantity(one) > 0) ?? refuse('没有可汇报的工序');
    return { ...changesFor(request, step), scripttext: call('ui.close') };
  },
});

export const pages: Pages = {
  [`${folder}ProcessReportScanfReport_Mobile.ashx`]: report,
  [`${folder}ProcessReportScanfStart_Mobile.ashx`]: start,
};

export const entries: Entry[] = [
  {
    title: '扫码汇报',
    ico: 'scan',
    url: 'sysn/view/produceV2/ProcedureProgres/ProcessReportScanfReport_Mobile.ashx',
  },
];

export const english = {
  没有可汇报的工序: 'There is nothing to report on this code',
  汇报下道工序: 'Report the next process',
};

/**
 * Finished work is reported by scanning the order, its processes and the workers.
 * `/?open=sysn/view/produceV2/ProcedureProgres/ProcessReportScanfReport_Mobile.ashx` opens the report.
 */
import type { CallbackRecord, Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { processCode, workerCode } from '../company/work-orders.ts';
import { call, changes, places, run, saveButton } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { scanOrder } from './order-reports.ts';
import { folder, openQuantity, type Step, steps } from '../production/process-reports.ts';
import { toolFields } from '../production/process-tools.ts';
import { addReport, workersNamed } from '../production/reported-work.ts';
import { enteredLines, keepLines, linesOf, serialAddress, showSums, sumOf } from './report-lines.ts';

/** The form; without a process there is nothing to fill in. */
function groups(request: PageRequest, step?: Step, worker = request.company.user.id): Group[] {
  const processes = step?.order.processes ?? [];
  const members = request.company.staff.map(({ id, name }) => ({ id, title: name }));
  const isWhole = request.text('ismore') === '1';
  const shown = { visible: Boolean(step), nshow: Boolean(step) };
  const more = { visible: Boolean(step) && isWhole, nshow: Boolean(step) && isWhole };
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
        ...tells('OnCateidCallBack'),
        ...shown,
      }),
      field.link('machineTitle', '生产设备', undefined, 'ReportMachines.ashx', shown),
      field.hidden('machine', ''),
      quantity('hgNum', '合格数量'),
      quantity('fgNum', '返工数量'),
      quantity('bfNum', '报废数量'),
      { dbname: 'btnSaveSum', uitype: 'htmlfield', ...shown },
      { dbname: 'sumArea', uitype: 'htmlfield', ...shown },
      field.link('OriSeralNumber', '序列号', undefined, serialAddress, {
        ...tells('OnSerialChange'),
        ...more,
      }),
      field.hidden('OriSeralNumberTxt', ''),
      field.hidden('BatchID', ''),
      field.date('ExecDate', '完成日期', day(0), more),
      field.field('htmlfield', 'wTimeHtml', '工时', '', {
        ...more,
        children: [field.text('Wtime', '', '', readonly)],
      }),
      {
        dbname: 'setmore',
        uitype: 'htmlfield',
        visible: shown.visible && !isWhole,
        nshow: shown.nshow && !isWhole,
      },
      field.hidden('ismore', Number(isWhole)),
      {
        ...field.hidden('MaterialUseButton', Number(Boolean(step))),
        url: `../../produce/pages/MaterialUse/MobileMaterialUseEdit.ashx?order=${step?.order.id ?? ''}`,
      },
      field.hidden('callctrl', ''),
      field.hidden('callctrldata', ''),
      // The form gets them with the first process, behind all others.
      ...(step ? toolFields(step.process, 'form') : []),
    ]),
  ];
}

function changesFor(request: PageRequest, step?: Step, worker?: number) {
  const form = groups(request, step, worker);
  return changes(
    form,
    form.flatMap(({ fields }) => fields.map(({ dbname = '' }) => dbname)),
  );
}

const stepIn = (request: PageRequest) =>
  steps(request).find(({ process }) => process.id === request.number('wpTitle'));

/** Whether the process before this one isn't begun yet. */
function skips({ order, process }: Step): boolean {
  const before = order.processes.filter(({ id }) => id < process.id).pop();
  return before?.good === 0;
}

/** The last order's materials were never loaded. */
const lacksMaterial = ({ company }: PageRequest, { order }: Step) =>
  order === company.workOrders[company.workOrders.length - 1] && !order.checked.size;

function save(request: PageRequest) {
  const step = stepIn(request) ?? refuse('请选择工序');
  const lines = [...linesOf(request), ...enteredLines(request)];
  const sum = sumOf(lines);
  if (!(sum > 0)) refuse('请填写汇报数量');
  if (sum > openQuantity(step)) refuse('汇报数量超过待汇报数量');
  if (sumOf(lines, 'bfNum') > sum / 10) request.confirm('报废数量超过一成，确定提交？');
  if (lacksMaterial(request, step) && !request.text('SavePoint')) {
    const exceptions = [{ WPName: step.process.title, Content: '物料未上料' }];
    return run(request, call('ui.toast', `MaterialUseLayer2##SPLIT##${JSON.stringify(exceptions)}`));
  }
  const [good, rework, scrap] = [sumOf(lines, 'hgNum'), sumOf(lines, 'fgNum'), sumOf(lines, 'bfNum')];
  const workers = workersNamed(request.company, request.text('CateName'));
  addReport(request.company, { process: step.process, workers, good, rework, scrap });
  keepLines(request, []);
  return run(request, call('ui.toast', '保存成功'));
}

function next(request: PageRequest): Step | undefined {
  const step = stepIn(request);
  // The client posts the label of its button, in the user's language.
  const goesOn = ['汇报下道工序', english.汇报下道工序].includes(request.text('callctrldata'));
  if (!step || !goesOn) return step;
  const process = step.order.processes.find(({ id }) => id > step.process.id);
  return process && { order: step.order, process };
}

/** Sets a field. What it posts has a name of its own, beside that of what it shows. */
const take = (name: string, value: number | string) => `$('#${name}').val('${value}')`;
/** Ten pieces take an hour. */
const takeTime = (pieces: number) => take('Wtime', (pieces / 10).toFixed(1));

/** What the form asks for with a command in one of its fields. */
const controls: Record<string, ((request: PageRequest) => CallbackRecord) | undefined> = {
  gotoNextProcess: (request) => changesFor(request, next(request), request.number('CateName')),
  handleSaveOnce(request) {
    const entered = enteredLines(request);
    if (!entered.length) refuse('请填写汇报数量');
    keepLines(request, [...linesOf(request), ...entered]);
    return {
      scripttext: [showSums(linesOf(request)), call('ClearNumData'), call('ui.toast', '已存入汇总')].join(
        ';',
      ),
    };
  },
  refreshSum: (request) => ({ scripttext: showSums(linesOf(request)) }),
  seeDetail: () => ({ scripttext: `bill.show("<a url='ProcessReportScanfReportDetail_Mobile.ashx'></a>")` }),
};

const events: typeof controls = {
  OnProcessChange(request) {
    const step = stepIn(request);
    if (step && skips(step)) request.confirm('前道工序尚未汇报，是否继续？');
    return changesFor(request, step, request.number('CateName'));
  },
  OnSerialChange: (request) => ({
    scripttext: [call('HgAddOne', 1, '', places.number), takeTime(sumOf(enteredLines(request)) + 1)].join(
      ';',
    ),
  }),
  // Who asks for more fields goes on with the same report.
  ShowMoreUIFields: (request) => changes(groups(request, stepIn(request)), ['setmore', 'ismore']),
  ExecNumChangeForWtime: (request) => ({ scripttext: takeTime(sumOf(enteredLines(request))) }),
};

const report = formPage({
  open(request) {
    keepLines(request, []);
    return { title: '扫码汇报', groups: groups(request), tools: [saveButton('提交')] };
  },
  changed: (request) => (events[request.event] ?? controls[request.text('callctrl')])?.(request),
  save,
});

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
    // The report then asks what else there is for the process, such as material to load.
    const script = [call('app.sendMessage', 'scancallback'), call('ui.close')].join(';');
    return { ...changesFor(request, step), scripttext: script };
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
  '报废数量超过一成，确定提交？': 'More than a tenth is scrap. Submit it?',
  '前道工序尚未汇报，是否继续？': 'Nothing is reported of the process before. Go on?',
  已存入汇总: 'Added to the summary',
  物料未上料: 'No materials loaded',
};

/** The day's work on machines: inspections, repairs, and calls for help from the workshops. */
import type { ToolButton } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { answer, call } from '../framework/answers.ts';
import { type DetailColumn, detailList, info, input, OpenLines, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { DocumentBody } from '../../src/shell/page-document.ts';
import type { Entry } from '../home/home.ts';
import { findJob, type Job, machines, scannedCode, type Work, work } from './machines.ts';

const machineOptions = field.options(machines);

interface Jobs {
  title: string;
  /** What a row is about, and its state. */
  caption: string;
  list: keyof Work;
  link?: string;
  tools?: ToolButton[];
}

const jobList = ({ title, caption, list, link, tools }: Jobs): Page =>
  listPage<Job>({
    title,
    rows: ({ company }) => work(company)[list],
    search: (job) => [job.title, job.machine.title, job.machine.code],
    link,
    tools,
    filters: [
      { dbname: 'equipmentId', title: '设备', value: ({ machine }) => machine.id, options: machineOptions },
    ],
    columns: [
      { dbname: 'machine', caption: '设备', value: ({ machine }) => machine.title },
      { dbname: 'title', caption, value: (job) => job.title },
      { dbname: 'code', caption: '设备编号', value: ({ machine }) => machine.code },
      { dbname: 'place', caption: '所在车间', value: ({ machine }) => machine.place },
      { dbname: 'date', caption: '任务日期', value: ({ date }) => date },
      { dbname: 'state', caption: '状态', value: ({ state }) => state },
      { dbname: 'id', value: ({ id }) => id },
    ],
  });

/** Says what there is for a machine. Its code is the last step of the address. */
const scan =
  (list: keyof Work, page: string): Page =>
  (request) => {
    const data = findJob(work(request.company)[list], scannedCode(request), page);
    return answer(request, { data } as DocumentBody);
  };

const saveButtons = (title: string): ToolButton[] => [
  { dbname: 'bill.dosave', cmdkey: 'bill.dosave', title },
];

/** What is done stays so. */
function jobIn(request: PageRequest, list: keyof Work): Job {
  const job = request.named(work(request.company)[list], 'id') ?? refuse('该任务已不存在');
  return job.state.startsWith('待') ? job : refuse('该任务已完成');
}

const head = ({ machine, title }: Job) =>
  field.group('base', '基本信息', [
    field.text('machine', '设备', machine.title, readonly),
    field.text('code', '设备编号', machine.code, readonly),
    field.text('title', '任务', title, readonly),
  ]);

// Inspections

interface Check {
  id: number;
  title: string;
}
const checks: Check[] = ['外观清洁', '油位', '运行声音'].map((title, index) => ({ id: index + 1, title }));
const results = field.choices(['完好', '异常']);

const checkColumns: DetailColumn<Check>[] = [
  info('title', '点检项目', ({ title }) => title),
  input('result', '结果', () => 1, { uitype: 'selectbox', source: { options: results } }),
  input('remark', '说明', () => '', { uitype: 'textbox' }),
];

const inspection = formPage({
  open: (request) => ({
    title: '点检处理',
    groups: [
      head(jobIn(request, 'inspections')),
      field.group('details', '点检明细', [
        detailList('mxlvw', '点检明细', checkColumns, new OpenLines('', checks)),
      ]),
    ],
    cmdbuttons: saveButtons('完成点检'),
  }),
  save(request) {
    const found = readList(request.text('mxlvw'));
    if (found.some(({ result, remark }) => result === '2' && !remark)) refuse('请说明异常情况');
    const job = jobIn(request, 'inspections');
    job.state = found.some(({ result }) => result === '2') ? '异常' : '已完成';
    return '保存成功';
  },
});

// Repairs

const repair = formPage({
  open: (request) => ({
    title: '维修处理',
    groups: [
      head(jobIn(request, 'repairs')),
      field.group('result', '处理信息', [field.lines('intro', '处理结果', '', required)]),
    ],
    cmdbuttons: saveButtons('完成维修'),
  }),
  save(request) {
    jobIn(request, 'repairs').state = '已完成';
    return '保存成功';
  },
});

// Calls for help

const reasons = field.choices(['缺料', '质量异常', '设备故障']);

const andonCall = formPage({
  open: ({ query }) => ({
    title: '安灯呼叫',
    groups: [
      field.group('base', '基本信息', [
        field.select('equipmentId', '设备', Number(query.get('machine')), machineOptions, required),
        field.select('reason', '异常类型', '', reasons, required),
        field.lines('intro', '说明', ''),
      ]),
    ],
    cmdbuttons: saveButtons('呼叫').map((button) => ({ ...button, color: '#d54941' })),
  }),
  save(request) {
    const { calls } = work(request.company);
    calls.unshift({
      id: calls.length + 1,
      machine: machines.find(({ id }) => id === request.number('equipmentId')) ?? refuse('请选择设备'),
      title: reasons.find(({ v }) => v === request.number('reason'))?.n ?? refuse('请选择异常类型'),
      date: day(0),
      state: '待响应',
    });
    return '呼叫成功';
  },
});

/** The form opens anew, for the machine that was scanned. */
const callFor: Page = (request) => {
  const machine = machines.find(({ code }) => code === scannedCode(request));
  const data = machine
    ? call('jumpUrl', `/appAndEng/andEngInsert?machine=${machine.id}`)
    : call('ui.toast', '没有登记的设备');
  return answer(request, { data } as DocumentBody);
};

const server = 'extrasys/mesb/';

export const pages: Pages = {
  [`${server}appMinOrIns/insTask`]: jobList({
    title: '点检任务',
    caption: '点检内容',
    list: 'inspections',
    link: 'handle?id={@id}',
  }),
  [`${server}appMinOrIns/insTaskScan/`]: scan('inspections', '/appMinOrIns/handle'),
  [`${server}appMinOrIns/handle`]: inspection,
  [`${server}appRepair/repairList`]: jobList({
    title: '维修任务',
    caption: '故障现象',
    list: 'repairs',
    link: 'handle?id={@id}',
  }),
  [`${server}appRepair/repairListScan/`]: scan('repairs', '/appRepair/handle'),
  [`${server}appRepair/handle`]: repair,
  [`${server}appAndEng/andEngList`]: jobList({
    title: '安灯列表',
    caption: '异常类型',
    list: 'calls',
    tools: [addButton('andEngInsert')],
  }),
  [`${server}appAndEng/andEngInsert`]: andonCall,
  [`${server}appEquipment/equipmentCodeScan/`]: callFor,
};

export const entries: Entry[] = [
  {
    title: '点检任务',
    ico: 'task',
    url: `${server}appMinOrIns/insTask`,
    count: (company) => work(company).inspections.length,
    unit: '条',
  },
  {
    title: '维修任务',
    ico: 'approval',
    url: `${server}appRepair/repairList`,
    count: (company) => work(company).repairs.length,
    unit: '条',
  },
  { title: '安灯列表', ico: 'warning', url: `${server}appAndEng/andEngList` },
  { title: '安灯呼叫', ico: 'notice', url: `${server}appAndEng/andEngInsert` },
];

export const english = {
  所在车间: 'Workshop',
  任务日期: 'Day',
  点检任务: 'Inspections of machines',
  点检内容: 'To inspect',
  点检处理: 'Inspection of a machine',
  点检明细: 'Items of the inspection',
  点检项目: 'Item',
  完成点检: 'Finish',
  请说明异常情况: 'Please say what is wrong',
  维修任务: 'Repairs of machines',
  故障现象: 'Fault',
  维修处理: 'Repair of a machine',
  完成维修: 'Finish',
  安灯列表: 'Andon calls',
  安灯呼叫: 'Andon call',
  异常类型: 'Problem',
  呼叫: 'Call',
  呼叫成功: 'Called successfully',
  设备故障: 'The machine has failed',
  外观清洁: 'Cleanliness',
  油位: 'Level of oil',
  运行声音: 'Sound',
  该任务已完成: 'This job is done',
  该任务已不存在: 'This job no longer exists',
};

/**
 * The logs of construction sites, and the machines that a plan has rented.
 * `/?open=sysn/view/sales/pages/engineeringprojects/construction/ConstructionPlanEquipmentSelect.ashx` opens the choice
 * of machines for the report on the work of a day.
 */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { recordToRead } from '../framework/details.ts';
import { formPage } from '../framework/form.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { tasks } from './construction-tasks.ts';
import { withButtons } from '../framework/row-steps.ts';

const folder = 'sysn/view/sales/pages/engineeringprojects/construction/';

const notes = ['桥架支架全部就位。', '下雨停工半天，室内作业照常。', '现场安全交底完成，材料到场。'];

const logs = records((company: Company) => {
  const begun = tasks(company).filter(({ progress }) => progress);
  return notes.map((note, place) => {
    const task = begun[place]!;
    const date = day(-place - 1);
    return {
      id: place + 1,
      title: `施工日志 ${date}`,
      date,
      person: task.person,
      task,
      note,
      state: place ? '已确认' : '待确认',
    };
  });
});

type Log = ReturnType<typeof logs>[number];

const logList = listPage<Log>({
  title: '施工日志',
  rows: ({ company }) => logs(company),
  search: ({ title, note }) => [title, note],
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title },
    { dbname: 'CateName', caption: '记录人', value: ({ person }) => person },
    {
      dbname: 'Task',
      caption: '施工任务',
      value: ({ task }) => task.title,
      more: { formathtml: "script:app.CLinkHtml('@Task','ConstructionTaskDetails.ashx?ord='+@taskId,1,1)" },
    },
    { dbname: 'Note', caption: '施工内容', value: ({ note }) => note },
    { dbname: 'State', caption: '状态', value: ({ state }) => state },
    {
      dbname: 'op',
      caption: '操作',
      value: ({ state }) => (state === '待确认' ? 'button:[确认,@id]' : 'button:[查看,@id]'),
    },
    { dbname: 'taskId', value: ({ task }) => task.id },
    { dbname: 'id', value: ({ id }) => id },
  ],
  link: 'ConstructionLogDetails.ashx?ord={@id}',
});

const details = formPage({
  open(request) {
    const log = request.named(logs(request.company)) ?? refuse('该日志已被删除');
    return recordToRead('施工日志详情', log.id, [
      field.text('title', '主题', log.title),
      field.text('person', '记录人', log.person),
      field.text('task', '施工任务', log.task.title),
      field.text('note', '施工内容', log.note),
    ]);
  },
});

const machines = [
  { id: 1, title: '汽车吊 25吨', supplier: '自有设备', shifts: 2, state: '在场' },
  { id: 2, title: '电焊机', supplier: '租赁设备', shifts: 6.5, state: '在场' },
  { id: 3, title: '升降平台', supplier: '租赁设备', shifts: 0, state: '待进场' },
];

const machineList = listPage<(typeof machines)[number]>({
  title: '选择设备',
  rows: () => machines,
  search: ({ title }) => [title],
  columns: [
    { dbname: 'Title', caption: '主题', value: ({ title }) => title },
    { dbname: 'supplier', caption: '设备来源', value: ({ supplier }) => supplier },
    { dbname: 'shifts', caption: '累计台班', value: ({ shifts }) => shifts, places: 2 },
    { dbname: 'statusmuiti', caption: '状态', value: ({ state }) => state },
    { dbname: 'id', value: ({ id }) => id },
  ],
});

export const pages: Pages = {
  [`${folder}ConstructionLogList.ashx`]: withButtons(logList, {
    rows: logs,
    steps: { 确认: ['待确认', '已确认'] },
    opens: ({ id }) => `${folder}ConstructionLogDetails.ashx?ord=${id}`,
  }),
  [`${folder}ConstructionLogDetails.ashx`]: details,
  [`${folder}ConstructionPlanEquipmentSelect.ashx`]: machineList,
};

export const entries: Entry[] = [
  { title: '施工日志', ico: 'draft', subject: 'site', url: `${folder}ConstructionLogList.ashx` },
];

export const english = {
  施工日志: 'Construction logs',
  施工日志详情: 'Log details',
  记录人: 'Written by',
  施工内容: 'What was done',
  确认成功: 'Confirmed',
  设备来源: 'From',
};

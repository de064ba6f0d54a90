/** What is looked at on a construction, item by item: whether it is as it should be, and what must be mended. */
import { day } from '../company/dates.ts';
import type { Phase } from '../company/projects.ts';
import {
  carried,
  cellValue,
  type DetailColumn,
  detailList,
  encoded,
  input,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';

export interface CheckItem {
  id: number;
  title: string;
  isPassed: boolean;
  /** What must be mended; nothing where the item can stay as it is. */
  mending: string;
  task?: { id: number; title: string };
  report?: { id: number; title: string };
  /** It was mended, so this stands. */
  isDone?: boolean;
}

interface ItemList {
  dbname: string;
  title: string;
  /** The column of the result. */
  result: string;
  /** The field for the kind of check. */
  type: string;
}

const BY_TASK = 1;

const choice = (one: string, other: string) => ({
  uitype: 'radioboxs',
  source: {
    options: [
      { n: one, v: 1 },
      { n: other, v: 0 },
    ],
  },
});

const picked = (page: string) => {
  const callback = `url:${page}`;
  return { uitype: 'linkbox', autocomplete: { keyevent: { callback }, barevent: { callback } } };
};

const columns = (result: string): DetailColumn<CheckItem>[] => [
  {
    header: { dbname: '@indexcol', uitype: 'lvwindexcol', display: 'editable', nshow: true },
    cell: () => '',
    shown: true,
  },
  carried('id', ({ id }) => id),
  input('Content', '检查内容', ({ title }) => title, field.required),
  input('ConstructionPlanId', '施工任务', ({ task }) => encoded(task), picked('SiteTasks.ashx')),
  input('ConstructionReportId', '施工汇报', ({ report }) => encoded(report), picked('DayReports.ashx')),
  input(result, '检查结果', ({ isPassed }) => Number(isPassed), choice('通过', '不通过')),
  input('IsRectification', '需要整改', ({ mending }) => Number(Boolean(mending)), choice('是', '否')),
  input('RectificationConent', '整改要求', ({ mending }) => mending, { uitype: 'textarea', maxl: 200 }),
  carried('IsCanEdit', ({ isDone }) => Number(Boolean(isDone))),
];

/** The items of a form, as a group of their own. */
export const itemGroup = ({ dbname, title, result }: ItemList, items: CheckItem[]) =>
  field.group('details', title, [detailList(dbname, title, columns(result), new OpenLines('', items))]);

const linked = (id: unknown, title: string) => (Number(id) ? { id: Number(id), title } : undefined);

/** The items that a form has posted. */
export function readItems(request: PageRequest, { dbname, result, type }: ItemList): CheckItem[] {
  // Other checks hide the tasks that were chosen before.
  const tasks = request.number(type) === BY_TASK ? phases(request) : [];
  const rows = readList(request.text(dbname)).map((row, place): CheckItem => {
    const { Content = '', RectificationConent = '' } = row;
    const isPassed = row[result] === '1';
    const isToMend = !isPassed && row.IsRectification === '1';
    if (!Content || (isToMend && !RectificationConent)) refuse('请把检查内容和整改要求填写完整');
    const task = tasks.find(({ id }) => id === Number(cellValue(row.ConstructionPlanId)));
    return {
      id: place + 1,
      title: Content,
      isPassed,
      mending: isToMend ? RectificationConent : '',
      task: task && { id: task.id, title: task.name },
      report: linked(row.ConstructionReportId, `第${row.ConstructionReportId}次汇报`),
      isDone: row.IsCanEdit === '1',
    };
  });
  return rows.length ? rows : refuse('请添加明细');
}

const phases = ({ company }: PageRequest) => company.projects[0]!.phases;

/** What an item may belong to. */
const pickers: Record<string, Page> = {
  'SiteTasks.ashx': listPage<Phase>({
    title: '施工任务',
    rows: phases,
    search: ({ name }) => [name],
    columns: [
      { dbname: 'title', caption: '主题', value: ({ name }) => name },
      { dbname: 'person', caption: '执行人', value: ({ person }) => person.name },
      { dbname: 'id', value: ({ id }) => id },
    ],
  }),
  'DayReports.ashx': listPage<number>({
    title: '施工汇报',
    rows: () => [3, 2, 1],
    search: () => [],
    columns: [
      { dbname: 'title', caption: '主题', value: (number) => `第${number}次汇报` },
      { dbname: 'date', caption: '日期', value: (number) => day(number - 4) },
      { dbname: 'id', value: (number) => number },
    ],
  }),
};

/** Each form looks for these pages in its own folder. */
export const pickersIn = (folder: string): Pages =>
  Object.fromEntries(Object.entries(pickers).map(([name, page]) => [folder + name, page]));

export const english = {
  检查内容: 'What is checked',
  检查结果: 'Result',
  通过: 'Passed',
  不通过: 'Not passed',
  需要整改: 'To be mended',
  整改要求: 'What to mend',
  请把检查内容和整改要求填写完整: 'Enter what is checked, and what to mend',
};

/** The figures of the attendance board. The host's menu opens it, and so does `/?open=statistic/attendance_board.html`. */
import type { Company } from '../company/company.ts';
import type { Department, Employee } from '../company/staff.ts';
import type { PageRequest, Pages, ServiceAnswer } from '../framework/page.ts';
import { HOURS, kinds, LEAVE, leaveKinds } from './requests.ts';

const [LATE, EARLY, ABSENT] = [4, 5, 6];

/** What the clock says of an employee's day: the same at every look. */
function dayOf({ id }: Employee, date: Date) {
  const day = Math.floor(date.getTime() / 86_400_000);
  const chance = (id * 7919 + day * 104_729) % 97;
  const isFree = [0, 6].includes(date.getDay());
  if (isFree) return { type: chance < 9 ? 2 : 0, detail: 1 + (chance % 2), hours: 4 };
  if (chance < 8) return { type: LATE, detail: 0, hours: 0 };
  if (chance < 11) return { type: EARLY, detail: 0, hours: 0 };
  if (chance < 13) return { type: ABSENT, detail: 0, hours: 0 };
  if (chance < 21) return { type: LEAVE, detail: 1 + (chance % 4), hours: HOURS };
  return { type: chance < 27 ? 3 : 1000, detail: 1 + (chance % 2), hours: HOURS };
}

const parts = (departments: Department[], deep = 0): { node: Department; deep: number }[] =>
  departments.flatMap((node) => [{ node, deep }, ...parts(node.departments, deep + 1)]);

/** The employees that the user has chosen. */
function scope(request: PageRequest): Employee[] {
  const { staff, departments } = request.company;
  const id = request.number('SourceId');
  if (!id) return staff;
  const all = parts(departments);
  const wanted =
    request.number('SourceType') === 1
      ? all.filter(({ deep }) => deep === id - 1).map(({ node }) => node)
      : parts(all.flatMap(({ node }) => (node.id === id ? [node] : []))).map(({ node }) => node);
  return staff.filter(({ department }) => wanted.includes(department));
}

/** The days that the user has chosen, written with zeros or without. */
function dates(request: PageRequest): Date[] {
  const read = (name: string) => {
    const [year = 0, month = 1, day = 1] = request.text(name).split('-').map(Number);
    return new Date(year, month - 1, day, 12);
  };
  const found: Date[] = [];
  for (const date = read('StartTime'); date <= read('EndTime'); date.setDate(date.getDate() + 1))
    found.push(new Date(date));
  return found;
}

const daysIn = (request: PageRequest) => {
  const all = dates(request);
  return scope(request).flatMap((one) => all.map((date) => ({ one, ...dayOf(one, date) })));
};

function summary(request: PageRequest) {
  const days = daysIn(request).filter(({ type }) => type !== 0 && type !== 2);
  const count = (wanted: number) => days.filter(({ type }) => type === wanted).length;
  const away = count(ABSENT) + count(LEAVE);
  return {
    YdCount: days.length,
    SdCount: days.length - away,
    CdCount: count(LATE),
    ZtCount: count(EARLY),
    KgCount: count(ABSENT),
  };
}

function analysis(request: PageRequest) {
  const [wanted, detail] = [request.number('ReportType'), request.number('SearchType')];
  const days = daysIn(request);
  const sums = new Map<string, number>();
  for (const { one, type, detail: own, hours } of days) {
    if (type !== wanted || (detail && own !== detail)) continue;
    sums.set(one.name, (sums.get(one.name) ?? 0) + (hours || 1));
  }
  const clock: [name: string, types: number[]][] = [
    ['准时', [1000]],
    ['迟到', [LATE]],
    ['早退', [EARLY]],
    ['缺卡', [ABSENT]],
    ['外勤', [3]],
  ];
  return {
    Kqlist: [...sums]
      .toSorted(([, a], [, b]) => b - a)
      .slice(0, request.number('TopNum'))
      .map(([CoordXCol, CoordY1]) => ({ CoordXCol, CoordY1 })),
    Dklist: clock
      .map(([Name, types]) => ({ Name, ClockCount: days.filter(({ type }) => types.includes(type)).length }))
      .filter(({ ClockCount }) => ClockCount),
  };
}

const organisation = ({ departments }: Company) => ({
  OrgList: parts(departments).map(({ node, deep }) => ({
    NodeId: node.id,
    NodeText: node.title,
    NodeDeep: deep,
  })),
  DeepList: [
    { Id: 1, Text: '一级部门' },
    { Id: 2, Text: '二级部门' },
  ],
});

/** The kinds of leave, of overtime and of work elsewhere. */
const details = (type: number) => {
  const titles =
    type === LEAVE
      ? leaveKinds
      : type === kinds[1].id
        ? ['工作日加班', '周末加班']
        : ['客户现场', '供应商处'];
  return titles.map((Text, place) => ({ Id: place + 1, Text }));
};

const actions: Record<string, ((request: PageRequest) => object) | undefined> = {
  InitData: () => ({ ready: true }),
  GetOrgInfo: ({ company }) => organisation(company),
  GetAttendanceSummary: summary,
  GetAttendanceType: (request) => details(request.number('AttType')),
  GetReportAnalysis: analysis,
};

export const pages: Pages = {
  'SYSN/json/attendance/AttendanceBoard.ashx': (request) =>
    (actions[request.query.get('actionName') ?? '']?.(request) ?? {}) as ServiceAnswer,
};

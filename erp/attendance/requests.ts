import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { Random } from '../company/random.ts';
import type { Employee } from '../company/staff.ts';
import { records } from '../framework/records.ts';

/** What can be applied for. Some kinds ask for more. */
export const kinds = [
  { id: 1, title: '请假' },
  { id: 2, title: '加班' },
  { id: 3, title: '外勤' },
] as const;
export const [LEAVE, OVERTIME, FIELD_WORK] = [1, 2, 3];

export const leaveKinds = ['年假', '事假', '病假', '调休'];

export interface Decision {
  time: string;
  by: Employee;
  result: string;
  opinion: string;
}

export interface Application {
  id: number;
  by: Employee;
  kind: number;
  /** The kind of leave, or the place of work. */
  detail: string;
  start: string;
  end: string;
  reason: string;
  created: string;
  state: '待审批' | '审批通过' | '审批未通过';
  approver: Employee;
  decisions: Decision[];
}

export const HOURS = 8;
const DAY = 86_400_000;

export const daysOf = ({ start, end }: Pick<Application, 'start' | 'end'>): number =>
  start && end ? Math.max(0, Math.round((Date.parse(end) - Date.parse(start)) / DAY) + 1) : 0;

const reasons: Record<number, string[]> = {
  [LEAVE]: ['回老家办理户口迁移', '孩子发烧，需要去医院'],
  [OVERTIME]: ['赶制出口订单', '月底盘点'],
  [FIELD_WORK]: ['到客户现场调试设备', '到客户现场验收'],
};

export const applications = records(({ staff, managers, user }: Company): Application[] => {
  const random = new Random(7);
  return Array.from({ length: 46 }, (_, place) => {
    const by = place % 6 === 5 ? user : random.pick(staff.filter((one) => one !== user));
    const kind = random.pick(kinds).id;
    const start = day(3 - place);
    const isOpen = place < 24;
    const state = isOpen ? '待审批' : place % 5 ? '审批通过' : '审批未通过';
    const approver = managers[1]!;
    return {
      id: 46 - place,
      by,
      kind,
      detail: kind === LEAVE ? random.pick(leaveKinds) : kind === FIELD_WORK ? '苏州工业园区' : '',
      start,
      end: day(3 - place + (place % 3)),
      reason: random.pick(reasons[kind]!),
      created: `${day(1 - place)} 09:${10 + (place % 45)}`,
      state,
      approver,
      decisions: isOpen
        ? []
        : [
            {
              time: `${day(2 - place)} 16:20`,
              by: approver,
              result: state,
              opinion: place % 5 ? '同意' : '请与同事调换班次',
            },
          ],
    };
  });
});

export interface Appeal {
  id: number;
  by: Employee;
  /** When the clock should have shown the employee. */
  due: string;
  text: string;
  created: string;
  /** Empty until someone has settled it. */
  result: '' | '已同意' | '已驳回';
  remark: string;
  settledBy?: Employee;
}

export const appeals = records(({ staff }: Company): Appeal[] =>
  [
    '手机没电，到岗后未能打卡',
    '门口考勤机离线，保安可以证明',
    '早上直接去了供应商处',
    '打卡定位偏移到隔壁园区',
  ].map((text, place) => ({
    id: place + 1,
    by: staff[place * 7 + 3]!,
    due: `${day(-1 - place)} 08:30`,
    text,
    created: `${day(-place)} 10:0${place}`,
    result: '',
    remark: '',
  })),
);

/** The machines of the company, and what is to be done with them. */
import { day } from '../company/dates.ts';
import { call } from '../framework/answers.ts';
import type { PageRequest } from '../framework/page.ts';
import { records } from '../framework/records.ts';

export interface Machine {
  id: number;
  /** Stands on the machine as a code to scan. */
  code: string;
  title: string;
  place: string;
}

export const machines: Machine[] = (
  [
    ['数控车床', '机加工车间'],
    ['立式加工中心', '机加工车间'],
    ['激光切割机', '下料车间'],
    ['液压机', '冲压车间'],
  ] as const
).map(([title, place], index) => ({ id: index + 1, code: `SB000${index + 1}`, title, place }));

/** Something to do with a machine, or something that was reported of it. */
export interface Job {
  id: number;
  machine: Machine;
  title: string;
  date: string;
  state: string;
}

const jobs = (titles: [title: string, machine: number, offset: number, state: string][]): Job[] =>
  titles.map(([title, machine, offset, state], index) => ({
    id: index + 1,
    title,
    machine: machines[machine - 1]!,
    date: day(offset),
    state,
  }));

/** All that is known of machines. */
export const work = records(() => ({
  inspections: jobs([
    ['主轴润滑点检', 1, 0, '待点检'],
    ['导轨清洁点检', 1, 0, '待点检'],
    ['刀库点检', 2, 0, '待点检'],
    ['冷却系统点检', 3, -1, '已完成'],
  ]),
  repairs: jobs([
    ['主轴异响', 1, -1, '待维修'],
    ['切割头不出光', 3, 0, '待维修'],
    ['油缸漏油', 4, -4, '已完成'],
  ]),
  calls: jobs([
    ['缺料', 2, 0, '待响应'],
    ['质量异常', 1, -1, '已关闭'],
  ]),
}));

export type Work = ReturnType<typeof work>;

/** The end of an address: what was scanned. */
export const scannedCode = ({ path }: PageRequest): string => path.slice(path.lastIndexOf('/') + 1);

/** What a list of work has for a code: the only open job, or all of a machine. */
export function findJob(list: Job[], code: string, page: string): string {
  const machine = machines.find((one) => one.code === code);
  if (!machine) return call('ui.toast', '没有登记的设备');
  const [open, ...others] = list.filter((job) => job.machine === machine && job.state.startsWith('待'));
  return open && !others.length
    ? call('jumpUrl', `${page}?id=${open.id}`)
    : call('search', String(machine.id));
}

export const codes = () => machines.map(({ code, title }) => ({ code, title }));

export const english = {
  没有登记的设备: 'No such machine',
  数控车床: 'Lathe',
  立式加工中心: 'Machining centre',
  激光切割机: 'Laser cutter',
  液压机: 'Hydraulic press',
  机加工车间: 'Machining shop',
  下料车间: 'Cutting shop',
  冲压车间: 'Press shop',
  主轴润滑点检: 'Lubrication of the spindle',
  导轨清洁点检: 'Cleaning of the guides',
  刀库点检: 'Tool magazine',
  冷却系统点检: 'Cooling',
  主轴异响: 'Noise from the spindle',
  切割头不出光: 'The cutting head gives no beam',
  油缸漏油: 'The cylinder leaks oil',
  缺料: 'Material is missing',
  质量异常: 'Bad quality',
  待点检: 'To be inspected',
  待维修: 'To be repaired',
  待响应: 'Open',
  已关闭: 'Closed',
};

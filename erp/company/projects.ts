import { day } from './dates.ts';
import type { Employee } from './staff.ts';

export interface Phase {
  id: number;
  /** The phase that it is a part of; 0 for none. */
  parent: number;
  name: string;
  person: Employee;
  days: number;
  start: string;
  /** In percent. */
  progress: number;
}

export interface Project {
  id: number;
  title: string;
  address: string;
  phases: Phase[];
}

/** The phases of every project, with what they are a part of, their length and how far they are. */
const plan: [name: string, parent: number, days: number, progress: number][] = [
  ['现场勘察', 0, 5, 100],
  ['设备安装', 0, 20, 45],
  ['基础施工', 2, 8, 100],
  ['主机就位', 2, 6, 60],
  ['电气接线', 2, 6, 0],
  ['配电柜接线', 5, 3, 0],
  ['调试验收', 0, 4, 0],
];

export const createProjects = (staff: Employee[]): Project[] =>
  [
    ['远岫二号厂房空压站', '高新区创业路18号'],
    ['青麓仓库输送线改造', '临港大道266号'],
  ].map(([title, address], index) => ({
    id: index + 1,
    title: title!,
    address: address!,
    phases: plan.map(([name, parent, days, progress], place) => ({
      id: place + 1,
      parent,
      name,
      person: staff[(index + place) % staff.length]!,
      days,
      start: day(place * 4 - 12),
      progress: index ? 0 : progress,
    })),
  }));

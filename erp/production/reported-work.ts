/** What people have reported of a process, and how they share its wages. */
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import type { Employee } from '../company/staff.ts';
import type { Process } from '../company/work-orders.ts';
import { records } from '../framework/records.ts';

/** The client knows the rules by their places, from 1. */
export const rules = ['平分', '按能力系数', '按工作时长', '手动填写比例', '每个人按总价'];

/** By which rule wages are shared, and what was entered for each person. */
export interface Sharing {
  rule: number;
  entered: number[];
}

export interface Report extends Sharing {
  id: number;
  process: Process;
  workers: Employee[];
  good: number;
  rework: number;
  scrap: number;
  date: string;
  isChecked: boolean;
}

export const reportsOf = records(({ staff, workOrders }): Report[] => {
  const workers = staff.filter(({ department }) => department.title.endsWith('车间')).slice(0, 3);
  return workOrders
    .flatMap(({ processes }) => processes)
    .filter(({ good }) => good > 0)
    .map((process, place) => ({
      id: place + 1,
      process,
      workers,
      rule: 3,
      entered: [8, 6, 2],
      good: process.good,
      rework: 0,
      scrap: 0,
      date: day(-1),
      isChecked: false,
    }));
});

/** What people have agreed on before they report their work. */
const agreements = records(() => new Map<string, Sharing>());
const keyOf = (process: number, workers: Employee[]) => [process, ...workers.map(({ id }) => id)].join(' ');

export const agree = (company: Company, process: number, workers: Employee[], sharing: Sharing) =>
  void agreements(company).set(keyOf(process, workers), sharing);

/** What a person starts with: a coefficient for what they can do, a day's hours, or an equal part. */
export const usual = (rule: number, workers: Employee[]): number[] =>
  workers.map(({ id }) => [1 + (id % 3) / 10, 8, 100 / workers.length][rule - 2] ?? 0);

/** Without a rule, what they have agreed on counts. */
export function agreed(company: Company, process: number, workers: Employee[], rule?: number): Sharing {
  const known = agreements(company).get(keyOf(process, workers));
  const chosen = rule ?? known?.rule ?? 1;
  return known?.rule === chosen ? known : { rule: chosen, entered: usual(chosen, workers) };
}

export function addReport(
  company: Company,
  report: Omit<Report, 'id' | 'date' | 'isChecked' | keyof Sharing>,
  rule?: number,
): void {
  const { process, workers, good, rework, scrap } = report;
  const reports = reportsOf(company);
  const sharing = agreed(company, process.id, workers, rule);
  reports.push({ ...report, ...sharing, id: reports.length + 1, date: day(0), isChecked: false });
  process.good += good;
  process.rework += rework;
  process.scrap += scrap;
}

export const workersNamed = ({ staff }: Company, ids: string): Employee[] =>
  ids.split(',').flatMap((id) => staff.find((one) => one.id === Number(id)) ?? []);

/** What the company keeps for its employees to read, and who may. */
import type { Department, Employee } from './staff.ts';

export interface Reader<Who = { id: number }> {
  who: Who;
  mayView: boolean;
  mayDownload: boolean;
}

export interface CompanyDocument {
  id: number;
  title: string;
  author: Employee;
  /** Whether single employees may read it, or whole departments. */
  scope: 'staff' | 'departments';
  staff: Reader<Employee>[];
  departments: Reader<Department>[];
}

const titles = ['员工手册', '质量管理制度', '设备操作规程', '差旅费用标准', '安全生产须知', '新产品手册'];

const readers = <Who extends { id: number }>(list: Who[], some: (who: Who) => boolean): Reader<Who>[] =>
  list.map((who) => ({ who, mayView: some(who), mayDownload: some(who) && who.id % 2 === 0 }));

export function createDocuments(staff: Employee[], departments: Department[]): CompanyDocument[] {
  return titles.map((title, place) => ({
    id: place + 1,
    title,
    author: staff[place]!,
    scope: place % 2 ? 'departments' : 'staff',
    staff: readers(staff, ({ id }) => id <= place + 2),
    departments: readers(departments, ({ id }) => id <= place),
  }));
}

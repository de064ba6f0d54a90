/** What the company keeps for its employees to read, and who may. */
import { day } from './dates.ts';
import type { Department, Employee } from './staff.ts';

export interface Reader<Who = { id: number }> {
  who: Who;
  mayView: boolean;
  mayDownload: boolean;
}

/** What somebody has decided about a document, and when. */
interface Decision {
  who: Employee;
  time: string;
  result: '通过' | '未通过';
  opinion: string;
}

export interface CompanyDocument {
  id: number;
  title: string;
  author: Employee;
  added: string;
  category: string;
  secrecy: string;
  validity: string;
  /** The numbers of its files, joined by ",". */
  files: string;
  /** Who has to approve it; nobody once that is done. */
  approver?: Employee;
  decisions: Decision[];
  /** Whether single employees may read it, or whole departments. */
  scope: 'staff' | 'departments';
  staff: Reader<Employee>[];
  departments: Reader<Department>[];
}

export const categories = ['制度', '技术资料', '合同', '培训资料'];
export const secrecies = ['公开', '内部', '机密'];

const titles: [title: string, category: number, secrecy: number][] = [
  ['员工手册', 0, 0],
  ['质量管理制度', 0, 1],
  ['设备操作规程', 1, 1],
  ['差旅费用标准', 0, 1],
  ['安全生产须知', 3, 0],
  ['新产品手册', 1, 2],
];

export const documentNumber = ({ id }: { id: number }) => `WD${String(id).padStart(4, '0')}`;

export const documentState = ({ approver, decisions }: CompanyDocument): string => {
  if (approver) return decisions.length ? '审批中' : '未审批';
  return decisions.some(({ result }) => result === '未通过') ? '审批未通过' : '审批通过';
};

export const readersOf = <Who extends { id: number }>(
  list: Who[],
  mayView: (who: Who) => boolean,
  mayDownload: (who: Who) => boolean,
): Reader<Who>[] => list.map((who) => ({ who, mayView: mayView(who), mayDownload: mayDownload(who) }));

const some = <Who extends { id: number }>(list: Who[], most: number) =>
  readersOf(
    list,
    ({ id }) => id <= most,
    ({ id }) => id <= most && id % 2 === 0,
  );

/** The last ones still wait for the user's approval. */
export function createDocuments(
  staff: Employee[],
  departments: Department[],
  user: Employee,
): CompanyDocument[] {
  return titles.map(([title, category, secrecy], place) => {
    const isOpen = place > 3;
    const [manager] = staff as [Employee];
    const approval: Decision = {
      who: manager,
      time: `${day(place - 29)} 10:20`,
      result: place === 3 ? '未通过' : '通过',
      opinion: place === 3 ? '请补充住宿标准' : '',
    };
    return {
      id: place + 1,
      title,
      author: staff[place]!,
      added: `${day(place - 30)} 09:00`,
      category: categories[category]!,
      secrecy: secrecies[secrecy]!,
      validity: place % 2 ? '长期' : `${day(365)}`,
      files: place % 3 ? '1,2' : '2',
      approver: isOpen ? user : undefined,
      decisions: isOpen ? [] : [approval],
      scope: place % 2 ? 'departments' : 'staff',
      // Safety concerns everyone.
      staff: some(staff, place === 4 ? staff.length : place + 2),
      departments: some(departments, place),
    };
  });
}

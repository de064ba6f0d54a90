/** Who may see a post or a notice, and who has read it, as the services for both answer. */
import type { Company } from '../company/company.ts';
import type { Employee } from '../company/staff.ts';

export interface Shared {
  /** Those who may see it, where that aren't all. */
  visibleTo?: Employee[];
  /** When it was read, by those who have. */
  readBy: Map<Employee, string>;
}

const person = ({ name, post }: Employee, ReadTime = '') => ({
  HeadPortrait: '',
  Name: name,
  Position: post,
  ReadTime,
});

export const visiblePeople = ({ visibleTo = [] }: Shared) => visibleTo.map((one) => person(one));

export function peopleWhoRead({ staff }: Company, { visibleTo = staff, readBy }: Shared) {
  return {
    ReadList: [...readBy].map(([one, time]) => person(one, time)),
    UnReadList: visibleTo.filter((one) => !readBy.has(one)).map((one) => person(one)),
  };
}

/** Those in a share text: "0|departments|people". */
export function sharedPeople({ staff }: Company, share: string): Employee[] {
  const [, departments = [], people = []] = share.split('|').map((ids) => ids.split(',').map(Number));
  return staff.filter(({ id, department }) => people.includes(id) || departments.includes(department.id));
}

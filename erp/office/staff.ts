import type { Company } from '../company/company.ts';
import type { Department } from '../company/staff.ts';
import type { Pages } from '../framework/page.ts';
import { leaf, type TreeNode, treePage } from '../framework/tree.ts';

/** Departments and people have numbers of their own: only together with its kind does a number name one of them. */
export function staffTree({ departments, staff }: Company): TreeNode[] {
  const branch = (department: Department): TreeNode => ({
    id: 'w2',
    text: department.title,
    value: department.id,
    nodes: [
      ...staff
        .filter((one) => one.department === department)
        .map(({ id, name }) => ({ ...leaf(id, name), id: 'w3' })),
      ...department.departments.map(branch),
    ],
  });
  return departments.map(branch);
}

export const pages: Pages = {
  'sysn/view/office/staff/StaffTree.ashx': treePage('选择人员', staffTree),
  'sysn/view/office/staff/StaffChoice.ashx': treePage('选择人员', staffTree, true),
};

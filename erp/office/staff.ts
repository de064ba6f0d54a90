import type { Company } from '../company/company.ts';
import type { Department, Employee } from '../company/staff.ts';
import { listPage } from '../framework/list.ts';
import type { Pages } from '../framework/page.ts';
import { leaf, type TreeNode, treePage } from '../framework/tree.ts';
import type { Entry } from '../home/home.ts';

const staffList = listPage<Employee>({
  title: '通讯录',
  rows: ({ company }) => company.staff,
  search: ({ name, post, department, phone }) => [name, post, department.title, phone],
  columns: [
    { dbname: 'name', caption: '主题', value: ({ name }) => name },
    { dbname: 'department', caption: '部门', value: ({ department }) => department.title },
    { dbname: 'post', caption: '职务', value: ({ post }) => post },
    { dbname: 'mobile', caption: '手机', value: ({ phone }) => phone },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

export function staffTree({ departments, staff }: Company): TreeNode[] {
  const branch = (department: Department): TreeNode => ({
    text: department.title,
    value: -department.id,
    nodes: [
      ...staff.filter((one) => one.department === department).map(({ id, name }) => leaf(id, name)),
      ...department.departments.map(branch),
    ],
  });
  return departments.map(branch);
}

export const pages: Pages = {
  'sysn/view/office/staff/StaffList.ashx': staffList,
  'sysn/view/office/staff/StaffTree.ashx': treePage('选择人员', staffTree),
  'sysn/view/office/staff/StaffChoice.ashx': treePage('选择人员', staffTree, true),
};

export const entries: Entry[] = [
  {
    title: '通讯录',
    ico: 'staff',
    url: 'sysn/view/office/staff/StaffList.ashx',
    count: ({ staff }) => staff.length,
    unit: '人',
  },
];

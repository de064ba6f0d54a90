import type { Random } from './random.ts';

export interface Department {
  id: number;
  title: string;
  departments: Department[];
}

export interface Employee {
  id: number;
  name: string;
  post: string;
  department: Department;
  phone: string;
}

const tree: [title: string, parts: string[]][] = [
  ['总经办', []],
  ['采购部', ['物料采购组', '设备采购组']],
  ['仓储部', ['收货组', '发货组']],
  ['生产部', ['机加工车间', '装配车间', '包装车间']],
  ['质检部', []],
  ['销售部', ['华东组', '华南组', '大客户组']],
  ['技术部', ['工艺组', '电气组']],
  ['财务部', []],
];

const surnames = [...'赵钱孙李周吴郑王冯陈褚卫蒋沈韩杨朱秦尤许何吕施张孔曹严华金魏陶姜'];
const givenNames = [
  '晓岚', '文彬', '雨桐', '志远', '思齐', '嘉禾', '明哲', '若溪', '俊逸', '静怡', '子墨', '海川',
  '佳宁', '云帆', '书瑶', '建业', '语晨', '立新', '慧敏', '承泽', '清扬', '国栋', '晨曦', '丽华',
]; // prettier-ignore

export const fullName = (random: Random) => random.pick(surnames) + random.pick(givenNames);

/** Numbers that no one has. */
export const mobile = (index: number) => `1990000${String(1000 + index)}`;

export function createDepartments(): Department[] {
  let id = 0;
  return tree.map(([title, parts]) => ({
    id: ++id,
    title,
    departments: parts.map((part) => ({ id: ++id, title: part, departments: [] })),
  }));
}

/** A manager for each department, and three people for each of its groups. */
export function createStaff(departments: Department[], random: Random): Employee[] {
  const staff: Employee[] = [];
  const hire = (department: Department, post: string) =>
    staff.push({
      id: staff.length + 1,
      name: fullName(random),
      post,
      department,
      phone: mobile(staff.length + 1),
    });
  for (const department of departments) {
    hire(department, department.title === '总经办' ? '总经理' : '经理');
    for (const group of department.departments.length ? department.departments : [department]) {
      hire(group, '主管');
      hire(group, '专员');
      hire(group, '专员');
    }
  }
  return staff;
}

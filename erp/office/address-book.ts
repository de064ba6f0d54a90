/** The address book: the staff as a list and as a tree, the data of each, and the user's frequent contacts. */
import type { Department, Employee } from '../company/staff.ts';
import { answer, form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { searched } from '../framework/list.ts';
import { type Page, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';

const folder = 'mobilephone/officemanage/businesscard/';
const book = `${folder}addressbook.asp`;

const texts = ({ name, post, department, phone }: Employee) => [name, post, department.title, phone];

const row = ({ id, name, post, department, phone }: Employee) => [
  id,
  name,
  post,
  '',
  '',
  phone,
  department.title,
];

const person = ({ id, name, post, phone }: Employee) => ({
  id: `p${id}`,
  tag: 'person',
  text: name,
  value: id,
  nodes: [name, post, phone, '', '', ''].map((text) => ({ text })),
});

function unit({ id, title, departments }: Department, staff: Employee[]): object {
  const members = staff.filter(({ department }) => department.id === id);
  const units = departments.map((part) => unit(part, staff));
  const inParts = staff.filter(({ department }) => departments.includes(department));
  return {
    id: `d${id}`,
    tag: 'tree',
    text: title,
    value: members.length + inParts.length,
    nodes: [...units, ...members.map(person)],
  };
}

const addressBook: Page = (request) => {
  const { company, query } = request;
  if (request.command !== 'refresh') {
    const group = ['人员列表', '组织架构'].map((caption, part) => ({ caption, url: `${book}?part=${part}` }));
    return answer(request, {
      model: 'report',
      action: 'init',
      report: { id: 'sysa_mobilephoneofficemanagebusinesscardlist_list', caption: '通讯录', group },
    });
  }
  const staff = searched(company.staff, texts, [request.text('searchKey')]);
  const units = company.departments.map((department) => unit(department, staff));
  const root = { id: 'company', tag: 'tree', text: company.title, value: staff.length, nodes: units };
  return answer(request, {
    model: 'report',
    source:
      query.get('part') === '1'
        ? { type: 'trees', trees: { nodes: [root] } }
        : { type: 'table', table: { rows: staff.map(row) } },
  });
};

const card: Page = (request) => {
  const one = request.named(request.company.staff) ?? refuse('该人员已离职');
  const values = {
    name: ['姓名', one.name],
    title: ['职务', one.post],
    Photos: ['照片', ''],
    ygid: ['工号', `YG${String(one.id).padStart(4, '0')}`],
    mobile: ['手机', one.phone],
    department: ['部门', one.department.title],
  };
  const fields = Object.entries(values).map(([id, [caption, text]]) => ({ id, caption, text }));
  return form(request, { title: '基本信息', groups: [field.group('base', '', fields)] });
};

const contactsOf = records(({ staff }) => new Set(staff.slice(1, 4)));

const contacts: Page = (request) => {
  const known = contactsOf(request.company);
  const one = request.company.staff.find(({ id }) => id === request.number('ContactId'));
  if (one && request.text('Action') === 'Add') known.add(one);
  if (one && request.text('Action') === 'Delete') known.delete(one);
  return [...known].map(({ id, name }) => ({ ord: id, name, photos: '' }));
};

export const pages: Pages = {
  [`sysa/${book}`]: addressBook,
  [`sysa/${folder}content.asp`]: card,
  'sysn/json/officeManage/AddressBook/AddressBook.ashx': contacts,
};

export const entries: Entry[] = [
  {
    title: '通讯录',
    ico: 'staff',
    url: `sysa/${book}`,
    count: ({ staff }) => staff.length,
    unit: '人',
  },
];

export const english = {
  人员列表: 'Colleagues',
  常用联系人: 'Frequent contacts',
  联系人列表: 'Choose contacts',
  电话号: 'Phone',
  移除: 'Remove',
  个人基本信息: 'Personal data',
  姓名: 'Name',
  工号: 'Staff number',
};

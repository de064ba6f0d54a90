import type { Field } from '../../src/shell/page-document.ts';
import type { Contact } from '../company/partners.ts';
import { form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { partnerList, partnerTexts } from './partner-list.ts';

// Business cards fill groups and fields by these ids.
const named = (id: string, title: string, fields: Field[]) => ({ ...field.group(id, title, fields), id });
const blank = (id: string, title: string, more: Partial<Field> = {}) =>
  field.text(id, title, '', { id, ...more });

const companyGroup = named('custom_Info', '客户信息', [
  blank('name', '客户名称', required),
  blank('address', '客户地址'),
  blank('url', '客户网址'),
]);
const contactGroup = (person: boolean) =>
  named('preson', '联系人信息', [
    blank('person_name', '姓名', person ? required : {}),
    blank('mobile', '手机', { dbtype: 'mobile' }),
    blank('job', '职务'),
    blank('email', '电子邮件', { dbtype: 'email' }),
  ]);
const workGroup = named('work', '业务信息', [field.lines('product', '意向产品', '', { id: 'product' })]);

const isPerson = ({ query }: PageRequest) => query.get('kind') === 'person';

/** A new customer: a company, or a person. */
const addCustomer = formPage({
  open: (request) => ({
    title: '客户添加',
    groups: isPerson(request)
      ? [contactGroup(true), workGroup]
      : [companyGroup, contactGroup(false), workGroup],
  }),
  save: saveCustomer,
});

function saveCustomer(request: PageRequest) {
  const person = isPerson(request);
  const { customers, user, nextId } = request.company;
  const name = request.text('person_name');
  const title = person ? name : request.text('name');
  if (!title) refuse('请填写客户名称');
  if (customers.some((one) => one.title === title)) refuse('该客户已存在');
  const id = customers.length + 1;
  customers.push({
    id,
    code: `KH${String(id).padStart(4, '0')}`,
    title,
    trade: person ? '个人' : '其他',
    area: '',
    address: request.text('address'),
    keeper: user,
    contacts: name ? [{ id: nextId(), name, post: request.text('job'), phone: request.text('mobile') }] : [],
    currency: 1,
    invoiceType: 1,
    status: '正常',
  });
  return '保存成功';
}

/** The remark says that calls and messages of the number may be taken into the record of the customer. */
const contactOf = (customer: number, { id, name, post, phone }: Contact) =>
  field.group(`contact${id}`, '联系人', [
    field.text('name', '姓名', name),
    field.text('post', '职务', post),
    field.mobile('mobile', '手机', phone, { remark: `callbox=t,ord=${customer}` }),
  ]);

/** A customer, to read. */
const customerDetails: Page = (request) => {
  const customer = request.named(request.company.customers) ?? refuse('该客户不存在');
  const { id, title, code, contacts } = customer;
  return form(request, {
    title: '客户详情',
    uistate: 'details',
    value: id,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '客户名称', title),
        field.text('code', '编号', code),
        ...partnerTexts(customer),
      ]),
      ...contacts.map((contact) => contactOf(id, contact)),
    ],
    tools: [{ dbname: 'talks', title: '往来记录', cmdkey: '_url', url: `CustomerTalks.ashx?ord=${id}` }],
  });
};

export const pages: Pages = {
  'sysn/view/sales/customer/CustomerList.ashx': partnerList(
    '客户',
    ({ company }) => company.customers.toReversed(),
    { link: 'CustomerContent.ashx?ord={@ord}', tools: [addButton('CustomerAdd.ashx')] },
  ),
  'sysn/view/sales/customer/CustomerAdd.ashx': addCustomer,
  'sysn/view/sales/customer/CustomerContent.ashx': customerDetails,
};

export const entries: Entry[] = [
  {
    title: '客户',
    ico: 'customer',
    url: 'sysn/view/sales/customer/CustomerList.ashx',
    count: ({ customers }) => customers.length,
    unit: '家',
  },
];

export const english = {
  客户添加: 'Add customer',
  联系人信息: 'Person',
  业务信息: 'Business',
  客户名称: 'Customer name',
  客户地址: 'Customer address',
  客户网址: 'Web address',
  电子邮件: 'E-mail',
  意向产品: 'Interested in',
  请填写客户名称: 'Please enter the customer name',
  该客户已存在: 'This customer exists already',
  客户详情: 'Customer details',
};

import type { Contact, Partner, SupplierPlans } from '../company/partners.ts';
import { type Form, form, message } from '../framework/answers.ts';
import { listToRead } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { partnerList, partnerTexts } from '../sales/partner-list.ts';
import { firstPlans, planFields, plans } from './plans.ts';

const contactColumn = (dbname: string, title: string, cell: (contact: Contact) => string) => ({
  header: { dbname, title },
  cell,
  shown: true,
});

const supplierOf = (request: PageRequest): Partner =>
  request.named(request.company.suppliers) ?? refuse('该供应商已被删除');

/** Orders go on naming their supplier. */
function deleteSupplier(request: PageRequest, supplier: Partner) {
  const { suppliers, orders } = request.company;
  if (orders.some((order) => order.supplier === supplier)) refuse('该供应商有采购单，不能删除');
  if (supplier.contacts.length) request.confirm('联系人将一并删除，是否继续？');
  suppliers.splice(suppliers.indexOf(supplier), 1);
  return message(request, '删除成功', { target: 'close' });
}

/** A supplier, to read. */
const supplierDetails: Page = (request) => {
  const supplier = supplierOf(request);
  if (request.command === 'SysBillDelete') return deleteSupplier(request, supplier);
  const { id, title, code, status, contacts } = supplier;
  return form(request, {
    title: '供应商详情',
    uistate: 'details',
    value: id,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '供应商', title),
        field.text('status', '状态', status),
        field.text('gysbh', '编号', code),
        ...partnerTexts(supplier),
      ]),
      field.group('contacts', '联系人', [
        listToRead(
          'contacts',
          [
            contactColumn('title', '姓名', ({ name }) => name),
            contactColumn('post', '职务', ({ post }) => post),
            contactColumn('mobile', '手机', ({ phone }) => phone),
          ],
          contacts,
        ),
      ]),
      field.group('plans', '结算信息', [
        field.text('payoutMode', '付款计划', textOf('payment', supplier)),
        field.text('invoiceMode', '收票计划', textOf('invoice', supplier)),
      ]),
    ],
    tools: [
      {
        dbname: 'edit',
        title: '修改',
        ico: 'update',
        cmdkey: '_url',
        url: `MobileSupplierEdit.ashx?ord=${id}`,
      },
      { dbname: 'bill.dodelete', title: '删除', ico: 'delete', cmdkey: 'bill.dodelete' },
    ],
  });
};

const textOf = (kind: keyof SupplierPlans, { plans: chosen = firstPlans }: Partner) =>
  plans[kind].find(({ v }) => v === chosen[kind])?.n ?? '';

const planNames = {
  payment: 'payoutMode',
  reconciliation: 'payOutReconciliationType',
  invoice: 'invoiceMode',
};

/** A supplier's form, with the way in which it is paid and sends its invoices. */
function supplierForm(title: string, supplier?: Partner): Form {
  const [person] = supplier?.contacts ?? [];
  return {
    title,
    value: supplier?.id,
    groups: [
      field.group('base', '基本信息', [
        field.text('name', '供应商名称', supplier?.title ?? '', {
          ...required,
          ...tells('client:getPYM()'),
        }),
        field.text('pym', '拼音码', supplier?.initials ?? ''),
        field.text('trade', '行业', supplier?.trade ?? ''),
        field.text('address', '地址', supplier?.address ?? ''),
        field.text('person', '联系人', person?.name ?? ''),
        field.mobile('mobile', '联系电话', person?.phone ?? ''),
      ]),
      field.group('plans', '结算信息', planFields(planNames, supplier?.plans)),
    ],
  };
}

function saveSupplier(request: PageRequest, known?: Partner) {
  const { suppliers, user, nextId } = request.company;
  const title = request.text('name');
  if (!title) refuse('请填写供应商名称');
  if (suppliers.some((one) => one !== known && one.title === title)) refuse('该供应商已存在');
  const id = suppliers.length + 1;
  const supplier: Partner = known ?? {
    id,
    code: `GYS${String(id).padStart(4, '0')}`,
    title,
    trade: '',
    area: '',
    address: '',
    keeper: user,
    contacts: [],
    currency: 1,
    invoiceType: 1,
    status: '正常',
  };
  const name = request.text('person');
  const [first = { id: nextId(), name, post: '', phone: '' }, ...others] = supplier.contacts;
  Object.assign(supplier, {
    title,
    trade: request.text('trade'),
    address: request.text('address'),
    initials: request.text('pym'),
    contacts: name ? [{ ...first, name, phone: request.text('mobile') }, ...others] : others,
    plans: {
      payment: request.number('payoutMode'),
      reconciliation: request.number('payOutReconciliationType'),
      invoice: request.number('invoiceMode'),
    },
  });
  if (!known) suppliers.push(supplier);
  return '保存成功';
}

const addSupplier = formPage({
  open: () => supplierForm('供应商添加'),
  save: (request) => saveSupplier(request),
});

const editSupplier = formPage({
  open: (request) => supplierForm('供应商修改', supplierOf(request)),
  save: (request) => saveSupplier(request, supplierOf(request)),
});

const folder = 'sysn/view/store/supplier/';

export const pages: Pages = {
  [`${folder}MobileSupplierAdd.ashx`]: addSupplier,
  [`${folder}MobileSupplierEdit.ashx`]: editSupplier,
  [`${folder}SupplierContent.ashx`]: supplierDetails,
  [`${folder}supplierlist.ashx`]: partnerList('供应商', ({ company }) => company.suppliers, {
    link: 'SupplierContent.ashx?ord={@ord}',
    tools: [addButton('MobileSupplierAdd.ashx')],
  }),
};

export const entries: Entry[] = [
  {
    title: '供应商',
    ico: 'supplier',
    url: 'sysn/view/store/supplier/supplierlist.ashx',
    count: ({ suppliers }) => suppliers.length,
    unit: '家',
  },
];

export const english = {
  该供应商已被删除: 'This supplier has been deleted',
  '该供应商有采购单，不能删除': 'There are orders of this supplier, so it can’t be deleted',
  '联系人将一并删除，是否继续？': 'The contacts will be deleted, too. Continue?',
  供应商名称: 'Supplier name',
  供应商添加: 'New supplier',
  供应商修改: 'Change supplier',
  请填写供应商名称: 'Please enter the name of the supplier',
  该供应商已存在: 'There is a supplier of this name already',
};

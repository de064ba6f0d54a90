/** The form on which a repair order is added. What the customer has asked for fills it in. */
import { day } from '../company/dates.ts';
import type { Service } from '../company/sales.ts';
import { answer } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Page, type PageRequest, refuse } from '../framework/page.ts';

/**
 * Builds the form for a repair order and saves it. Choosing a service request refreshes the
 * customer group through repairRefresh, and choosing an engineer fills in the phone through
 * changed. Both answers reuse the functions that drew the empty form, so the fields keep their
 * names and ids. On saving, the request and the engineer are looked up again by number, and the
 * customer is taken from the request, not from the posted text.
 */
const staff = '../../../../sysn/view/office/staff/StaffTree.ashx';

/** Older pages know fields by their ids. */
const withIds = <T extends { dbname?: string }>(fields: T[]) =>
  fields.map((field) => ({ ...field, id: field.dbname }));

/**
 * Without a request every field is blank, which is how the form opens. The subject and the fault
 * are only suggestions and stay open to editing.
 */
const customerFields = (service?: Service) =>
  withIds([
    field.text('customer', '客户', service?.customer.title ?? '', readonly),
    field.text('contact', '联系人', service?.contact.name ?? '', readonly),
    field.text('phone', '联系电话', service?.contact.phone ?? '', readonly),
    field.text('title', '维修主题', service ? `${service.customer.title}维修` : '', required),
    field.lines('fault', '故障描述', service?.kind ?? ''),
  ]);

/**
 * The default covers both the empty form and an engineer who was not found.
 */
const engineerPhone = (phone = '') =>
  field.text('mobile', '工程师电话', phone, { id: 'mobile', ...readonly });

function save(request: PageRequest) {
  // Inside this function staff is the list of employees and hides the address of the same name
  // above.
  const { sales, staff, products } = request.company;
  const service = sales.services.find(({ id }) => id === request.number('repair_sl'));
  if (!service) return refuse('请选择受理单');
  const engineer = staff.find(({ id }) => id === request.number('engineer'));
  if (!engineer) return refuse('请选择工程师');
  // Numbers follow the length of the list: after three orders the next is 4, with the code WX0004.
  const id = sales.repairs.length + 1;
  // The product is picked by the remainder, which stays within the list: order 6 among 4 products
  // takes the one at index 2.
  sales.repairs.unshift({
    id,
    code: `WX${String(id).padStart(4, '0')}`,
    title: request.text('title'),
    customer: service.customer,
    date: day(0),
    product: products[id % products.length]!,
    fault: request.text('fault'),
    engineer,
    state: '待处理',
  });
  return '保存成功';
}

export const repairForm = formPage({
  open: () => ({
    title: '维修单添加',
    groups: [
      field.group('base', '基本信息', [
        field.link('repair_sl', '受理单', undefined, 'list.asp?choose=1', { id: 'repair_sl', ...required }),
        field.link('engineer', '工程师', undefined, staff, {
          id: 'engineer',
          ...required,
          ...field.tells('engineer'),
        }),
        engineerPhone(),
      ]),
      field.group('customer', '客户信息', customerFields()),
    ],
  }),
  changed(request) {
    const engineer = request.company.staff.find(({ id }) => id === request.number('engineer'));
    // Sends back the phone field alone, so the answer holds nothing of what else was entered.
    return { newbill: { groups: [{ fields: [engineerPhone(engineer?.phone)] }] } };
  },
  save,
});

/** The part of the form that a request fills in. */
export const repairRefresh: Page = (request) => {
  // An unknown listID leaves this undefined, and the group is then sent blank instead of being
  // refused.
  const service = request.named(request.company.sales.services, 'listID');
  return answer(request, {
    model: 'bill',
    action: 'init',
    bill: {
      id: 'sysamobilephonesalesmanagerepairDealAdd_refresh_bill',
      groups: [field.group('customer', '客户信息', customerFields(service))],
    },
  });
};

export const english = {
  维修单添加: 'Add repair order',
  维修主题: 'Repair',
  工程师电话: 'Phone of the engineer',
};

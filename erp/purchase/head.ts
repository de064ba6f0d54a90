/*
 * Turns the head of an order into form fields and back. A new form starts from newHead, an
 * existing one from the order, and headGroups draws either. When a field changes, readHead
 * rebuilds the head from the posted values and fills in what follows from that field, headGroups
 * draws it again, and dependents names the fields to send back. Field names therefore have to
 * agree in all three places.
 */
import type { Group } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { type OrderHead, orderKinds } from '../company/orders.ts';
import { currencies, invoiceTypes, round } from '../company/prices.ts';
import { places } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';

/**
 * There is no supplier yet, and contact 0 stands for none chosen. The delivery term is two dates
 * joined by a comma, the form in which it is stored, posted and split elsewhere.
 */
export const newHead = ({ company }: PageRequest): OrderHead => ({
  title: '',
  contact: 0,
  buyer: company.user,
  date: day(0),
  delivery: `${day(7)},${day(14)}`,
  currency: 1,
  rate: 1,
  invoiceType: 1,
  kind: 1,
  freight: 0,
  remark: '',
});

/** The fields above the lines. */
export function headGroups(head: OrderHead, sign: string, code = ''): Group[] {
  const { supplier, buyer } = head;
  const contacts = supplier?.contacts ?? [];
  // After a change of supplier the posted contact still belongs to the old one and is not found,
  // so the first contact of the new supplier steps in. Without a supplier the list is empty and
  // the field stays blank.
  const contact = contacts.find(({ id }) => id === head.contact) ?? contacts[0];
  // The freight in yuan is worked out here for the first view, and the formula lets the client do
  // the same: 100 at a rate of 7.1 gives 710. An empty code shows the note that it comes with
  // saving.
  return [
    field.group('base', '基本信息', [
      field.text('title', '采购主题', head.title, required),
      field.text('cgid', '采购编号', code || '保存后生成', readonly),
      field.link('company', '供应商', supplier, '../../../../sysn/view/store/supplier/supplierlist.ashx', {
        ...required,
        ...tells('CompanyChange'),
      }),
      field.select(
        'person',
        '联系人',
        contact?.id ?? '',
        field.options(contacts.map(({ id, name }) => ({ id, title: name }))),
        tells('PersonChange'),
      ),
      field.mobile('phone', '联系电话', contact?.phone ?? '', readonly),
      field.link(
        'cateid',
        '采购人员',
        { id: buyer.id, title: buyer.name },
        '../../../../sysn/view/office/staff/StaffTree.ashx',
        { ...required, ...tells('CateidChange') },
      ),
      field.text('department', '采购部门', buyer.department.title, readonly),
      field.date('Date3', '采购日期', head.date, required),
      field.dates('delivery', '到货期限', head.delivery),
      field.select('sort', '采购分类', head.kind, field.choices(orderKinds)),
      field.lines('intro', '备注', head.remark),
      field.hidden('formsign', sign),
    ]),
    field.group('payment', '结算信息', [
      field.select('bz', '币种', head.currency, field.options(currencies), {
        ...required,
        ...tells('BzChange'),
      }),
      field.number('hl', '汇率', head.rate, { ...required, numbit: places.rate }),
      field.select('invoiceType', '发票类型', head.invoiceType, field.options(invoiceTypes)),
      field.money('freight', '运费', head.freight),
      field.number('freightrmb', '运费折合人民币', round(head.freight * head.rate), {
        ...readonly,
        formula: '@freight*@hl',
      }),
    ]),
  ];
}

/** Which fields follow when the client tells that one has changed. */
export const dependents: Record<string, string[] | undefined> = {
  CompanyChange: ['person', 'phone', 'bz', 'hl', 'invoiceType', 'freightrmb'],
  PersonChange: ['phone'],
  CateidChange: ['department'],
  BzChange: ['hl', 'freightrmb'],
};

/** The head as the form posts it, with what follows from the field that has just changed. */
export function readHead(request: PageRequest): OrderHead {
  const { suppliers, staff, user } = request.company;
  const supplier = suppliers.find(({ id }) => id === request.number('company'));
  // The supplier's own terms apply only at the moment it is chosen. On other events this is
  // undefined, and the posted currency and invoice type stand, so a user's later choice is kept.
  const chosen = request.event === 'CompanyChange' ? supplier : undefined;
  const currency = chosen?.currency ?? request.number('bz');
  // The listed rate replaces the typed one just when supplier or currency has changed. A rate
  // typed as 7.05 survives a change of contact, but not one of currency.
  const newRate = chosen || request.event === 'BzChange';
  // An unknown buyer becomes the current user, and a currency without a listed rate gets 1.
  return {
    title: request.text('title'),
    supplier,
    contact: request.number('person'),
    buyer: staff.find(({ id }) => id === request.number('cateid')) ?? user,
    date: request.text('Date3'),
    delivery: request.text('delivery'),
    currency,
    rate: newRate ? (currencies.find(({ id }) => id === currency)?.rate ?? 1) : request.number('hl'),
    invoiceType: chosen?.invoiceType ?? request.number('invoiceType'),
    kind: request.number('sort'),
    freight: request.number('freight'),
    remark: request.text('intro'),
  };
}

/**
 * Translations of the texts that the form adds, looked up by the Chinese wording.
 */
export const english = {
  保存后生成: 'Given when saved',
  采购部门: 'Purchase team',
  运费折合人民币: 'Freight in yuan',
};

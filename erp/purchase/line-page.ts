/*
 * Edits a single line of an order whose form is still open. The line is looked up among the held
 * lines at each request. While the user types, the posted values are read into a new line, the
 * prices are worked out again and just the dependent ones go back. Saving reads the same way,
 * checks the result and puts it into the open lines; the order itself is not touched here.
 */
import type { Group } from '../../src/shell/page-document.ts';
import { lineTotal, type OrderLine, unitPrice } from '../company/orders.ts';
import { invoiceTypes, priceFor, round, taxRate } from '../company/prices.ts';
import { call, changes, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { computes } from './lines.ts';
import { checkEditable, heldOrder } from './open-order.ts';

/**
 * Serves both for opening and for later requests, so each of them checks again that the order can
 * be edited and that the line still exists. The line's id comes from the address, not from the
 * posted fields.
 */
function lineOf(request: PageRequest) {
  const { order, lines } = heldOrder(request);
  checkEditable(order);
  return { lines, line: lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除') };
}

/** One line of an open order on a page of its own. */
const linePage = formPage({
  open(request) {
    const { lines, line } = lineOf(request);
    return { title: '明细编辑', value: line.id, groups: groups(line, lines.sign) };
  },
  held: lineOf,
  // read makes a new line, so trying out values leaves the held one as it was until save puts the
  // result.
  changed: (request, { lines, line }) => changes(groups(read(request, line), lines.sign), dependents),
  save(request, { lines, line }) {
    // The check must run before put, so that a refused line never reaches the open order.
    lines.put(checked(read(request, line), request));
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

/** A price that follows from the others. */
const price = (dbname: string, title: string, value: number) =>
  field.money(dbname, title, round(value), { ...readonly, ...computes(dbname) });

function groups(line: OrderLine, sign: string): Group[] {
  const { product, quantity, discount, concession } = line;
  // Prices include tax, so dividing by this factor takes it out. With a price of 113, a rate of 13
  // and a discount of 0.9, the factor is 1.13: 100 without tax, and 101.7 / 1.13 = 90 after the
  // discount.
  const tax = 1 + line.taxRate / 100;
  // Tax is what remains of the amount: 1130 at 13% splits into 1000 and 130. Rounding happens
  // last, in price, so errors do not add up from field to field.
  const amount = lineTotal(line);
  return [
    field.group('product', '产品信息', [
      field.text('productPhoto', '产品图片', `/pictures/${product.shape}.svg`, readonly),
      field.text('title', '产品名称', product.title, readonly),
      field.text('order1', '产品编号', product.code, readonly),
      field.text('type1', '产品型号', product.model, readonly),
      field.hidden('formsign', sign),
    ]),
    field.group('price', '价格信息', [
      field.number('num1', '数量', quantity, { ...required, ...computes('num1'), unit: product.unit }),
      field.money('priceAfterTax', '含税单价', line.price, { ...required, ...computes('priceAfterTax') }),
      field.number('discount', '折扣', discount, { ...computes('discount'), max: 1 }),
      field.money('Concessions', '优惠金额', concession, computes('Concessions')),
      field.select(
        'invoiceType',
        '发票类型',
        line.invoiceType,
        field.options(invoiceTypes),
        computes('invoiceType'),
      ),
      field.number('taxRate', '税率(%)', line.taxRate, { ...readonly, ...computes('taxRate') }),
      price('price1', '未税单价', line.price / tax),
      price('priceAfterDiscount', '未税折后单价', (line.price * discount) / tax),
      price('priceAfterDiscountTaxPre', '含税折后单价', line.price * discount),
      price('priceAfterDiscountTax', '优惠后单价', unitPrice(line)),
      price('TaxDstMoney', '含税总额', line.price * discount * quantity),
      price('moneyAfterDiscount', '未税金额', amount / tax),
      price('taxValue', '税额', amount - amount / tax),
      price('money1', '优惠后总额', amount),
    ]),
    field.group('more', '其他信息', [
      field.link(
        'StoreID',
        '收货仓库',
        line.warehouse,
        '../../../../sysn/view/store/warehouse/WarehouseTree.ashx',
      ),
      field.date('Date1', '交货日期', line.arrival),
      field.lines('intro', '备注', line.remark),
    ]),
  ];
}

/** What follows from the fields that the user can change. */
const dependents = [
  'taxRate',
  'price1',
  'priceAfterDiscount',
  'priceAfterDiscountTaxPre',
  'priceAfterDiscountTax',
  'TaxDstMoney',
  'moneyAfterDiscount',
  'taxValue',
  'money1',
];

function read(request: PageRequest, line: OrderLine): OrderLine {
  const invoiceType = request.number('invoiceType');
  // The spread keeps what this page cannot change, such as id and product. A discount left empty
  // or set to 0 counts as 1, which means none. The tax rate comes from the invoice type and not
  // from the posted field, as that one is readonly and follows the type.
  return {
    ...line,
    quantity: request.number('num1'),
    price: request.number('priceAfterTax'),
    concession: request.number('Concessions'),
    discount: request.number('discount') || 1,
    invoiceType,
    taxRate: taxRate(invoiceType),
    warehouse: request.company.warehouses.find(({ id }) => id === request.number('StoreID')),
    arrival: request.text('Date1'),
    remark: request.text('intro'),
  };
}

function checked(line: OrderLine, request: PageRequest): OrderLine {
  const { product, quantity, price, discount, concession } = line;
  // Written as a negation so that a value that is not a number is refused too; quantity < 1 or the
  // like would let it pass.
  if (!(quantity > 0)) refuse('数量必须大于0');
  if (!(price >= 0)) refuse('单价不正确');
  // The concession may use up the whole discounted total but not more: 10 pieces at 20 with a
  // discount of 0.9 allow up to 180.
  if (!(concession >= 0 && concession <= price * discount * quantity)) refuse('优惠金额不能超过总额');
  // The catalogue price depends on the quantity. At a catalogue price of 20, a price of 30 still
  // passes and 30.01 asks. The question comes last, so it is not put for a line that would be
  // refused anyway.
  if (price > priceFor(product, quantity).price * 1.5) request.confirm('单价明显高于目录价，是否继续？');
  return line;
}

/**
 * The order form opens this page by the same file name, so the two have to change together.
 */
export const pages: Pages = { 'sysn/view/store/caigou/CaiGouMxEdit.ashx': linePage };

export const english = {
  '单价明显高于目录价，是否继续？': 'The price is far above the list price. Go on?',
  价格信息: 'Price',
  其他信息: 'Other',
  未税单价: 'Price without tax',
  未税折后单价: 'Discounted, without tax',
  优惠后单价: 'Final price',
  含税总额: 'Total with tax',
  未税金额: 'Amount without tax',
  税额: 'Tax',
  交货日期: 'Delivery date',
  优惠金额不能超过总额: 'The concession cannot exceed the total',
};

/** One line of a contract on a page of its own. */
import type { Group } from '../../src/shell/page-document.ts';
import { round } from '../company/prices.ts';
import { call, places, run } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { type ContractLine, finalPrice, type OpenContract, openedBy, signOf, totalOf } from './contract-lines.ts'; // prettier-ignore

function lineOf(request: PageRequest) {
  const opened = openedBy(request);
  const line = opened.lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除');
  return { opened, line };
}

const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);
const price = (dbname: string, title: string, value: number) =>
  field.money(dbname, title, round(value), computes(dbname));
const result = (dbname: string, title: string, value: number) =>
  field.money(dbname, title, round(value), readonly);

function groups(opened: OpenContract, line: ContractLine): Group[] {
  const { product, quantity, discount, concession } = line;
  const tax = 1 + line.taxRate / 100;
  const total = totalOf(line);
  return [
    field.group('product', '产品信息', [
      field.text('title', '产品名称', product.title, readonly),
      field.text('order1', '产品编号', product.code, readonly),
      signOf(opened),
    ]),
    field.group('price', '价格信息', [
      field.number('num1', '数量', quantity, { ...required, ...computes('num1'), unit: product.unit }),
      price('priceIncludeTax', '含税单价', line.price),
      price('price1', '未税单价', line.price / tax),
      field.number('discount', '折扣', discount, { ...computes('discount'), max: 1 }),
      result('priceAfterDiscount', '未税折后单价', (line.price * discount) / tax),
      result('priceAfterTaxPre', '含税折后单价', line.price * discount),
      field.number('taxRate', '税率(%)', line.taxRate, computes('taxRate')),
      field.hidden('includeTax', product.scheme?.taxIncluded ? 1 : 0),
      price('moneyAfterTax', '含税总额', line.price * discount * quantity),
      price('concessions', '优惠金额', concession),
      price('priceAfterTax', '优惠后单价', finalPrice(line)),
      price('money1', '优惠后总额', total),
      price('moneyAfterConcessions', '未税金额', total / tax),
      result('taxValue', '税额', total - total / tax),
    ]),
    field.group('more', '其他信息', [field.lines('intro', '备注', line.remark)]),
  ];
}

const linePage = formPage({
  open(request) {
    const { opened, line } = lineOf(request);
    return { title: '明细编辑', value: line.id, ord: line.id, groups: groups(opened, line) };
  },
  held: lineOf,
  save(request, { opened, line }) {
    const changed = {
      ...line,
      quantity: request.number('num1'),
      price: request.number('priceIncludeTax'),
      discount: request.number('discount') || 1,
      concession: 0,
      taxRate: request.number('taxRate'),
      remark: request.text('intro'),
    };
    // A final price that was typed leaves the concession out, though its field keeps it.
    if (request.number('money1') !== totalOf(changed)) changed.concession = request.number('concessions');
    if (!(changed.quantity > 0)) refuse('数量必须大于0');
    if (!(changed.price >= 0)) refuse('单价不正确');
    if (!(changed.concession >= 0 && totalOf(changed) >= 0)) refuse('优惠金额不能超过总额');
    opened.lines.put(changed);
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

export const pages: Pages = { 'sysn/view/sales/contract/ContractMxEdit.ashx': linePage };

/**
 * The products of a contract, whose lines are changed one by one: each change comes by itself, and is kept at once.
 * `/?open=sysa/mobilephone/salesManage/contract/contractlist.asp?ord=46` opens those of one.
 */
import { round } from '../company/prices.ts';
import type { Contract } from '../company/sales.ts';
import { type Unit, unitOf, unitsOf } from '../company/units.ts';
import { message, places } from '../framework/answers.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { type ContractLine, linesOf } from './contract-lines.ts';

/** How a line stands in the list. */
interface Listed {
  contract: Contract;
  line: ContractLine;
  /** Its quantity and its price are told in this unit. */
  unit: Unit;
  isChosen: boolean;
}

const known = records(() => new Map<number, Listed>());

const contractOf = (request: PageRequest) =>
  request.named(request.company.sales.contracts) ?? refuse('该合同已被删除');

function listed(request: PageRequest): Listed[] {
  const contract = contractOf(request);
  const all = known(request.company);
  return linesOf(request, contract).map((line) => {
    const { unit = unitOf(line.product, 1), isChosen = true } = all.get(line.id) ?? {};
    const one = { contract, line, unit, isChosen };
    all.set(line.id, one);
    return one;
  });
}

const money = (amount: number) =>
  amount.toLocaleString('en', { minimumFractionDigits: places.money, maximumFractionDigits: places.money });
const byUnit = ({ line: { product } }: Listed, value: (unit: Unit) => string | number) =>
  JSON.stringify(Object.fromEntries(unitsOf(product).map((unit) => [unit.id, value(unit)])));

const address = (request: PageRequest) => `contractlist.asp?ord=${contractOf(request).id}`;

const list = (request: PageRequest) =>
  tablePage<Listed>({
    id: 'sysamobilephonesalesmanagecontractcontractlist_list',
    title: '合同产品',
    rows: listed,
    search: ({ line }) => [line.product.title],
    cells: (one) => {
      const { line, unit, isChosen } = one;
      const { product, quantity, price } = line;
      return {
        id: line.id,
        ord: product.id,
        unit: unit.id,
        productPhoto: `/pictures/${product.shape}.svg`,
        units: byUnit(one, ({ title }) => title),
        unitPrices: byUnit(one, ({ size }) => money(price * size)),
        checked: Number(isChosen),
        productName: product.title,
        order1: product.code,
        type1: product.model,
        unitName: unit.title,
        priceAfterTaxPre: money(price * unit.size),
        num1: money(quantity / unit.size),
        money1: money(price * quantity),
      };
    },
    fields: [
      { text: '{@checked}', url: `${address(request)}&line={@id}` },
      ...['productName', 'order1', 'type1', 'priceAfterTaxPre', 'num1', 'unitName', 'money1'].map((name) => ({
        text: `{@${name}}`,
      })),
    ],
    tools: [
      {
        caption: '修改合同',
        url: `../../../../sysn/view/sales/contract/ContractBill.ashx?ord=${contractOf(request).id}`,
      },
      { caption: '完成', url: `${address(request)}&act=done` },
      { caption: '删除', url: `${address(request)}&act=delete` },
    ],
  })(request);

/** A change of one line, which its number names. */
function change(request: PageRequest) {
  const one = known(request.company).get(Number(request.query.get('id'))) ?? refuse('该明细已被删除');
  const { line } = one;
  if (request.has('unitId')) one.unit = unitOf(line.product, request.number('unitId'));
  if (request.has('newNum')) line.quantity = round(request.number('newNum') * one.unit.size);
  const price = request.has('newPrice') ? 'newPrice' : 'price1';
  if (request.has(price)) line.price = round(request.number(price) / one.unit.size, 4);
  return message(request, '保存成功');
}

const products: Page = (request) => {
  if (request.query.has('__msgId')) return change(request);
  const lines = listed(request);
  if (request.has('checked')) {
    const id = Number(request.query.get('line'));
    for (const one of lines) if (!id || one.line.id === id) one.isChosen = request.number('checked') === 1;
    return message(request, '保存成功');
  }
  switch (request.query.get('act')) {
    case 'delete': {
      const deleted = request.text('id').split(',').map(Number);
      const all = linesOf(request, contractOf(request));
      all.splice(0, all.length, ...all.filter(({ id }) => !deleted.includes(id)));
      return message(request, '删除成功！', { target: 'self' });
    }
    case 'done':
      return message(request, '保存成功', { target: 'close' });
    default:
      return list(request);
  }
};

export const pages: Pages = { 'sysa/mobilephone/salesManage/contract/contractlist.asp': products };

export const entries: Entry[] = [
  {
    title: '合同产品',
    ico: 'purchase-order',
    url: 'sysa/mobilephone/salesManage/contract/contractlist.asp?ord=46',
  },
];

export const english = {
  合同产品: 'Products of the contract',
  修改合同: 'Change the contract',
};

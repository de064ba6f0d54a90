/** Goods that go out: applied for, at once, or those of a contract. */
import { dispatchLine, newDispatch } from '../company/dispatches.ts';
import { BOX } from '../company/units.ts';
import { places } from '../framework/answers.ts';
import { carried, input } from '../framework/details.ts';
import { type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { boxesOf, type Column, columns, type Kind, pagesOf, priceColumns } from './stock-in.ts';

/** The client works out how many boxes there are. */
const boxColumns: Column[] = [
  carried('bl', () => 1 / BOX),
  input('assistnum', '辅助数量', boxesOf, {
    unit: '@assistunitname',
    uitype: 'numberbox',
    numbit: places.number,
  }),
];

const applying: Kind = {
  title: '出库申请',
  isOut: true,
  page: 'MobileKuout',
  linePage: 'MobileKuoutListEdit',
  columns: [
    ...columns.filter(({ header: { dbname = '' } }) => !['AssistNum', 'AssistUnit'].includes(dbname)),
    ...boxColumns,
    ...priceColumns,
  ],
  total: 'money1',
  save(lines, warehouse, { company }) {
    const [customer] = company.customers;
    const goods = lines.map(({ id, product, quantity }) => dispatchLine(id, product, quantity));
    company.dispatches.unshift(
      newDispatch(company.nextId(), { customer: customer!, warehouse, lines: goods }),
    );
  },
  saved: '出库申请成功',
};

const direct: Kind = {
  ...applying,
  title: '直接出库',
  page: 'DirectKuout',
  linePage: undefined,
  save(lines, warehouse, { company: { stock } }) {
    for (const { product, quantity } of lines) {
      if (quantity > stock.of(product, warehouse)) refuse(`库存不足：${product.title}`);
    }
    for (const { product, quantity } of lines) stock.add(product, warehouse, -quantity);
  },
  saved: '出库成功',
};

export const pages: Pages = Object.fromEntries([
  ...pagesOf('sysn/view/stock/Pages/Kuout/', applying),
  ...pagesOf('sysn/view/store/kuout/', direct),
]);

export const entries: Entry[] = [
  { title: '出库申请', ico: 'quotation', url: 'sysn/view/stock/Pages/Kuout/MobileKuout.ashx' },
  { title: '直接出库', ico: 'shipping', url: 'sysn/view/store/kuout/DirectKuout.ashx' },
];

export const english = {
  出库成功: 'Stock-out successful',
};

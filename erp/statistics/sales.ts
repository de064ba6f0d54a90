/**
 * Statistics of what was sold, with `?open=` and the path `sysa/mobilephone/statisticsManage/sales.asp`: a chart of the
 * contracts, and rankings of customers, employees and products.
 */
import type { Contract } from '../company/sales.ts';
import { form } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { listPage } from '../framework/list.ts';
import type { Page, PageRequest, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { address, chart, folder, groups, ranking, said, type Source, tabbed } from './figures.ts';

const contracts = (request: PageRequest, from = said(request, 'tdate1'), to = said(request, 'tdate2')) =>
  request.company.sales.contracts.filter(
    ({ date, customer }) =>
      (!from || date >= from) && (!to || date <= to) && customer.title.includes(said(request, 'customer')),
  );

const source: Source<Contract> = {
  items: contracts,
  amount: ({ amount }) => amount,
  list: address('contracts', 'ly=stat'),
};

const conditions: Page = (request) =>
  form(request, { title: '高级检索', groups: [{ fields: [field.text('customer', '客户名称', '')] }] });

const tabs = [
  { caption: '合同金额', value: '1', view: 'amount' },
  { caption: '销售排行', value: '3', view: 'groups' },
];

const views = {
  amount: chart(source),
  groups: groups('sales', { customer: '客户', seller: '销售人员', product: '产品' }),
  customer: ranking(source, '客户', ({ customer }) => customer.title),
  seller: ranking(source, '销售人员', ({ seller }) => seller.name),
  product: ranking(source, '产品', ({ product }) => product.title),
};

export const pages: Pages = {
  [`sysa/${folder}sales.asp`]: tabbed('sales', '销售统计', tabs, views, conditions),
  [`sysa/${folder}contracts.asp`]: listPage<Contract>({
    title: '合同明细',
    rows: (request) => contracts(request),
    search: ({ title, customer }) => [title, customer.title],
    columns: [
      { dbname: 'title', caption: '主题', value: ({ title }) => title },
      { dbname: 'customer', caption: '客户名称', value: ({ customer }) => customer.title },
      { dbname: 'date', caption: '日期', value: ({ date }) => date },
      { dbname: 'money', caption: '金额', value: ({ amount }) => amount, places: 2 },
    ],
  }),
};

export const entries: Entry[] = [{ title: '销售统计', ico: 'sales', url: `sysa/${folder}sales.asp` }];

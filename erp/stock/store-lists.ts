/** What the store looks at: goods that go out and come in, what is in stock, and what the stock list shows. */
import type { Company } from '../company/company.ts';
import type { Dispatch } from '../company/dispatches.ts';
import type { Product } from '../company/products.ts';
import { call, run } from '../framework/answers.ts';
import { field, group } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import type { PageRequest, Pages } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import type { Entry } from '../home/home.ts';
import { comesIn, goesOut, type Way } from './confirm-dispatch.ts';

/** Those of which something is still to go or come. */
const openOf = ({ all }: Way, company: Company) => all(company).filter(({ lines }) => lines.length > 0);

const pageOf = ({ page }: Way) =>
  `../../../../sysn/view/store/${page.replace('Exec', '').toLowerCase()}/${page}.ashx?ord={@ord}`;

/** Goods that go out, or come in. */
const dispatches = (way: Way) =>
  tablePage<Dispatch>({
    title: `${way.word}管理`,
    rows: ({ company }) => openOf(way, company),
    search: ({ code, customer, warehouse }) => [code, customer.title, warehouse.title],
    cells: (dispatch) => ({
      title: dispatch.customer.title,
      code: dispatch.code,
      ck: dispatch.warehouse.title,
      num: dispatch.lines.reduce((sum, { quantity }) => sum + quantity, 0),
      keeper: dispatch.warehouse.keeper,
      date3: dispatch.date,
      state: `待${way.word}`,
      curApprover: '',
      opens: '_url',
      ord: dispatch.id,
    }),
    link: pageOf(way),
    // The client knows them by their places.
    fields: [
      { text: '{@title}' },
      { text: '{@code}' },
      { caption: '仓库', text: '{@ck}' },
      { text: '{@num}' },
      { caption: '库管', text: '{@keeper}' },
      { text: '{@date3}' },
      { text: '{@state}' },
      { text: '{@curApprover}' },
      {},
      { text: way.word, url: pageOf(way), action: '{@opens}' },
    ],
  });

// What is in stock

const folder = 'sysa/mobilephone/storeManage/';

/** The names under which the client saves what the list shows. */
const options = {
  storelist_sort1_warning: '显示库存为零的产品',
  storelist_warning: '显示从未入库的产品',
};
type Option = keyof typeof options;

const shows = ({ company }: PageRequest, option: Option) => company.stockOptions.has(option);

const column = (text: string, caption: string) => ({ text: `{@${text}}`, caption, visible: true });

const stock = tablePage<Product>({
  title: '库存查看',
  rows(request) {
    const { products, stock } = request.company;
    const showsEmpty = shows(request, 'storelist_sort1_warning');
    const showsNew = showsEmpty && shows(request, 'storelist_warning');
    const known = new Set(stock.entries.map(({ product }) => product));
    return products.filter((one) => (known.has(one) ? showsEmpty || stock.of(one) > 0 : showsNew));
  },
  search: ({ title, code, barcode }) => [title, code, barcode],
  cells(product, { company }) {
    const places = company.warehouses
      .map(({ id, title }) => [title, company.stock.of(product, company.warehouses[id - 1])])
      .filter(([, quantity]) => quantity);
    const table = {
      cols: [{ id: 'ck' }, { id: 'num' }],
      layout: { fields: [column('ck', '仓库'), column('num', '库存数量')] },
      rows: places,
    };
    return {
      title: product.title,
      order1: product.code,
      sum: `${company.stock.of(product)}${product.unit}`,
      cklist: JSON.stringify({ source: { type: 'table', table } }),
    };
  },
  fields: [
    { text: '{@title}' },
    { caption: '产品编号', text: '{@order1}' },
    { caption: '库存数量', text: '{@sum}' },
    { type: 'listview', text: '{@cklist}' },
  ],
  tools: () => [
    { dbname: 'set', title: '显示设置', caption: '显示设置', cmdkey: '_url', url: 'StoreListSet.asp' },
  ],
});

const settings = formPage({
  open(request) {
    const option = (dbname: Option, visible: boolean) => {
      const value = Number(request.company.stockOptions.has(dbname));
      const source = { options: [{ n: options[dbname], v: 1 }] };
      return field('switchbox', dbname, '', value, { defvalue: value, visible, source });
    };
    const hasEmpty = shows(request, 'storelist_sort1_warning');
    return {
      title: '显示设置',
      tools: [],
      groups: [
        group('base', '显示设置', [
          option('storelist_sort1_warning', true),
          option('storelist_warning', hasEmpty),
        ]),
      ],
    };
  },
  save(request) {
    const { stockOptions } = request.company;
    for (const option of Object.keys(options) as Option[]) {
      if (request.text(option) === '1') stockOptions.add(option);
      else stockOptions.delete(option);
    }
    return run(request, call('ui.toast', '保存成功'));
  },
});

export const pages: Pages = {
  [`${folder}kuin/list.asp`]: dispatches(comesIn),
  [`${folder}kuout/list.asp`]: dispatches(goesOut),
  [`${folder}store/list.asp`]: stock,
  [`${folder}store/StoreListSet.asp`]: settings,
};

export const entries: Entry[] = [
  {
    title: '库存查看',
    ico: 'product',
    url: 'sysa/mobilephone/storeManage/store/list.asp',
    count: ({ products, stock }) => products.filter((product) => stock.of(product) > 0).length,
    unit: '种',
  },
  {
    title: '入库确认',
    ico: 'stocktaking',
    url: 'sysa/mobilephone/storeManage/kuin/list.asp',
    count: (company) => openOf(comesIn, company).length,
    unit: '单',
  },
  {
    title: '待出库',
    ico: 'vehicle',
    url: 'sysa/mobilephone/storeManage/kuout/list.asp',
    count: (company) => openOf(goesOut, company).length,
    unit: '单',
  },
];

export const english = {
  显示库存为零的产品: 'Show products without stock',
  显示从未入库的产品: 'Show products that never had stock',
};

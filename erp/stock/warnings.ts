import type { Company } from '../company/company.ts';
import type { Product } from '../company/products.ts';
import { places } from '../framework/answers.ts';
import { type Column, listPage } from '../framework/list.ts';
import type { Page, Pages } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';

/** A product that should be bought, or sold, soon. */
interface Warning {
  product: Product;
  stock: number;
  limit: number;
  /** How far the stock has passed the limit, as a share of it. */
  urgency: number;
}

type Kind = 'lower' | 'upper';

const limits = { lower: 760, upper: 880 };

export function warnings({ products, stock }: Company, kind: Kind): Warning[] {
  const limit = limits[kind];
  return products
    .map((product) => ({ product, stock: stock.of(product), limit }))
    .filter(({ stock }) => (kind === 'lower' ? stock < limit : stock > limit))
    .map((warning) => ({ ...warning, urgency: Math.abs(warning.stock - limit) / limit }));
}

const colourOf = ({ urgency }: Warning) => (urgency > 0.1 ? '#d93a3a' : urgency > 0.05 ? '#c77700' : '');

const tabs = [
  { title: '低于下限', url: 'StockWarningList.ashx' },
  { title: '高于上限', url: 'StockWarningList.ashx?kind=upper' },
];

/** The limit and the urgency have columns of their own for each kind. */
const ofKind = (kind: Kind, limit: Column<Warning>, urgency: Column<Warning>) =>
  listPage<Warning>({
    title: '库存预警',
    tabs: () => tabs,
    rows: ({ company }) => warnings(company, kind),
    search: ({ product }) => [product.title, product.code, product.model, product.barcode, product.category],
    columns: [
      { dbname: 'title', caption: '产品名称', value: ({ product }) => product.title },
      { dbname: 'sortname', caption: '产品分类', value: ({ product }) => product.category },
      { dbname: 'order1', caption: '产品编号', value: ({ product }) => product.code },
      { dbname: 'type1', caption: '产品型号', value: ({ product }) => product.model },
      { dbname: 'kuNum', caption: '当前库存', value: ({ stock }) => stock, places: places.number },
      limit,
      urgency,
      { dbname: 'MobBgColor', caption: '颜色', value: colourOf },
    ],
    sort: [urgency.dbname, 'kuNum'],
  });

const limitOf = ({ limit }: Warning) => limit;
const urgencyOf = ({ urgency }: Warning) => urgency * 100;

const lists = {
  lower: ofKind(
    'lower',
    { dbname: 'alert1', caption: '库存下限', value: limitOf },
    { dbname: 'per1', caption: '紧急程度(%)', value: urgencyOf, places: 1 },
  ),
  upper: ofKind(
    'upper',
    { dbname: 'alert2', caption: '库存上限', value: limitOf },
    { dbname: 'per2', caption: '紧急程度(%)', value: urgencyOf, places: 1 },
  ),
};

/** The products of which there is too little, or too much. */
const warningList: Page = (request) =>
  lists[request.query.get('kind') === 'upper' ? 'upper' : 'lower'](request);

export const pages: Pages = { 'sysn/view/store/stock/StockWarningList.ashx': warningList };

export const entries: Entry[] = [
  {
    title: '库存预警',
    ico: 'warning',
    url: 'sysn/view/store/stock/StockWarningList.ashx',
    count: (company) => warnings(company, 'lower').length,
    unit: '种',
  },
];

export const english = {
  低于下限: 'Below the limit',
  高于上限: 'Above the limit',
  当前库存: 'In stock',
  库存下限: 'Lower limit',
  库存上限: 'Upper limit',
  '紧急程度(%)': 'Urgency (%)',
  颜色: 'Colour',
};

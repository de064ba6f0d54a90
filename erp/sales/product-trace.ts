/** Where products have been: the documents that name them, of one product or of all. */
import type { ListView } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { type Product, productByCode } from '../company/products.ts';
import { form, places, run } from '../framework/answers.ts';
import { listPage } from '../framework/list.ts';
import { type Page, PageRequest, type Pages } from '../framework/page.ts';

/**
 * One product on one document; a document with three lines gives three stages.
 */
interface Stage {
  id: string;
  product: Product;
  title: string;
  kind: '采购单' | '库存调拨' | '出库单';
  date: string;
  state: string;
  quantity: number;
  /** The server page of the document. */
  page: string;
}

const root = '../../../../sysn/view/';

/**
 * Brings purchase orders, stock moves and dispatches into one shape. The list is built anew for
 * each request, so it follows the state of the documents.
 */
function stagesOf({ orders, moves, dispatches }: Company): Stage[] {
  const stages: Stage[] = [];
  for (const { ord, title, date, state, lines } of orders) {
    const page = `${root}store/caigou/CaiGouDetails.ashx?ord=${ord}`;
    for (const { id, product, quantity } of lines) {
      stages.push({ id: `1-${id}`, product, title, kind: '采购单', date, state, quantity, page });
    }
  }
  // A move names its product itself and has no lines, so it gives exactly one stage.
  for (const { id, title, product, date, state, quantity } of moves) {
    const page = `${root}stock/pages/kumovemanage/KuMove.ashx?ord=${id}`;
    stages.push({ id: `2-${id}`, product, title, kind: '库存调拨', date, state, quantity, page });
  }
  for (const { id: ord, customer, date, lines } of dispatches) {
    // A dispatch has no title or state of its own here: it goes by its customer and gets a fixed
    // state. `as const` keeps `kind` a literal, which the type of `Stage` demands.
    const common = { title: customer.title, kind: '出库单', date, state: '待出库' } as const;
    const page = `${root}store/kuout/KuoutExec.ashx?ord=${ord}`;
    for (const { id, product, quantity } of lines) {
      stages.push({ ...common, id: `3-${id}`, product, quantity, page });
    }
  }
  // Latest first. The dates are compared as text, which relies on their being written from year to
  // day. Equal dates keep the order in which the stages were added.
  return stages.toSorted((a, b) => b.date.localeCompare(a.date));
}

const list = listPage<Stage>({
  title: '产品追溯',
  rows({ company, query }) {
    const product = Number(query.get('product'));
    // A product that is missing, 0 or not a number lets all stages through.
    return stagesOf(company).filter((stage) => !product || stage.product.id === product);
  },
  search: ({ title, product }) => [title, product.title, product.code, product.barcode],
  columns: [
    { dbname: 'Title', caption: '单据主题', value: ({ title }) => title },
    { dbname: 'FromtypeName', caption: '单据类型', value: ({ kind }) => kind },
    { dbname: 'ProductName', caption: '产品名称', value: ({ product }) => product.title },
    { dbname: 'Day', caption: '单据日期', value: ({ date }) => date },
    {
      dbname: 'Num',
      caption: '数量',
      value: ({ quantity }) => quantity,
      places: places.number,
      unit: 'Unit',
    },
    { dbname: 'Status', caption: '状态', value: ({ state }) => state },
    {
      dbname: 'kszs',
      caption: '开始追溯',
      // The text on the button, which opens this same page for the product of the row. The columns
      // without a caption further down feed the placeholders: `Product` this address, `Page` the
      // link of the row, `Unit` the quantity.
      value: () => '开始追溯',
      button: 'ProductLifeCycleMobileList.ashx?product={@Product}',
    },
    { dbname: 'Unit', value: ({ product }) => product.unit },
    { dbname: 'Product', value: ({ product }) => product.id },
    { dbname: 'Page', value: ({ page }) => page },
    { dbname: 'Id', value: ({ id }) => id },
  ],
  link: '{@Page}',
});

/** The list also takes a scanned code: it answers with the trace of that product. */
const tracePage: Page = (request) => {
  // Anything but a scan is an ordinary request for the list.
  if (request.command !== 'sys.global.pagescanfcallback') return list(request);
  const { company, session, path } = request;
  const product = productByCode(company, request.text('__currcodetext'));
  const query = new URLSearchParams({ product: String(product.id) });
  // The list is asked through a request made for the purpose, with the same company, session and
  // path but just the product in its query. The command makes it answer with the list view itself,
  // which the cast relies on.
  const trace = list(
    new PageRequest(company, session, path, query, { cmdkey: 'ReportCallBack' }),
  ) as ListView;
  // The trace travels as a script that sets a variable for the client to read, so the name of the
  // variable must stay as it is.
  return run(request, `var __js_v_vr1=${JSON.stringify(trace)};`);
};

export const pages: Pages = {
  'sysn/view/sales/product/ProductLifeCycleMobileList.ashx': tracePage,
  'sysn/view/sales/product/ProductLifeCycleMobileScanf.ashx': (request) =>
    form(request, { title: '产品追溯', groups: [] }),
};

export const english = {
  开始追溯: 'Trace',
  单据主题: 'Document',
  单据类型: 'Kind',
  单据日期: 'Date',
};

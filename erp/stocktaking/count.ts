/** Counting what lies in a warehouse. The client keeps the lines, and posts them all when they are counted. */
import type { Group, PageDocument, ToolButton } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { type Product, productByCode, productById } from '../company/products.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { call, form, type Form, run, saveButton, places } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  numeric,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { warehouseField, warehouseIn } from '../stock/form-parts.ts';

interface CountedLine {
  id: number;
  product: Product;
  batch: string;
  /** What the books say; nothing when they don't know the product there. */
  book?: number;
  /** How much was found so far. */
  counted?: number;
}

type Column = DetailColumn<CountedLine>;

const unitOf = ({ unit }: Product) =>
  `__json:${JSON.stringify({ fieldvalue: '1', source: { options: [{ n: unit, v: '1' }] } })}`;

/** What says on each line which product it is about. */
export const productColumns: DetailColumn<{ product: Product }>[] = [
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '', ({ product }) => product.code),
  info('type1', '', ({ product }) => product.model),
  input('unit', '单位', ({ product }) => unitOf(product), { uitype: 'selectbox' }),
];

const columns: Column[] = [
  carried('id', ({ id }) => id),
  carried('ord', ({ product }) => product.id),
  carried('IsNoKu', ({ book }) => (book === undefined ? '1' : '0')),
  ...productColumns,
  info('num1', '账面数量', ({ book }) => book ?? 0, { ...numeric, cansave: 1 }),
  input('num2', '实盘数量', ({ counted }) => counted ?? '', { ...numeric, min: 0 }),
  info('num3', '盈亏数量', () => '', { ...numeric, cansave: 1 }),
  input('ph', '批号', ({ batch }) => batch),
  input('pyxlh', '序列号', () => '', { uitype: 'serialnumberbox' }),
];

export const countKinds = [
  { id: 1, title: '汇总盘点' },
  { id: 2, title: '精确盘点' },
];

const inWarehouse = ({ company }: PageRequest, warehouse: Warehouse) =>
  company.stock.entries.filter((entry) => entry.warehouse === warehouse);

const lineOf = (request: PageRequest, warehouse: Warehouse, product: Product): CountedLine => ({
  id: product.id,
  product,
  batch: '',
  book: inWarehouse(request, warehouse).find((entry) => entry.product === product)?.quantity,
});

/** The tools, unless a number of lines is asked for: then there are batches of each product. */
function linesToCount(request: PageRequest, warehouse: Warehouse): CountedLine[] {
  const count = request.query.get('lines');
  const known = inWarehouse(request, warehouse).map(({ product }) => lineOf(request, warehouse, product));
  if (count === null) return known.filter(({ product }) => product.category === '工具');
  return Array.from({ length: Number(count) }, (_, place) => {
    const batch = Math.floor(place / known.length);
    return { ...known[place % known.length]!, id: place + 1, batch: batch ? `P${batch}` : '' };
  });
}

const refresh: ToolButton = { dbname: 'RefreshBookQuantity', title: '刷新账面数量' };

/** The lines, to which products are added by hand. */
export const linesGroup = <Line extends { id: number }>(
  columns: DetailColumn<Line>[],
  lines: Line[],
): Group =>
  field.group('details', '盘点明细', [
    detailList('detailInfoListView', '盘点明细', columns, new OpenLines('count', lines)),
    field.addingButtons('00', { title: '手动添加' }),
  ]);

const details = (lines: CountedLine[]): Group => ({ ...linesGroup(columns, lines), cmdbuttons: [refresh] });

const toolWarehouse = ({ company }: PageRequest) =>
  company.warehouses.find(({ title }) => title === '工具仓')!;

export const countedWarehouse = (warehouse?: Warehouse) =>
  warehouseField('PdwarehouseId', '盘点仓库', warehouse);

export const chosenWarehouse = (request: PageRequest) =>
  warehouseIn(request, 'PdwarehouseId') ?? refuse('请选择盘点仓库');

/** The plan that is carried out; a count may also do without one. */
const planOf = ({ company }: PageRequest, id: unknown) => company.counts.find((one) => one.id === Number(id));

function openCount(request: PageRequest): PageDocument {
  const plan = planOf(request, request.query.get('plan'));
  const warehouse = plan?.warehouse ?? toolWarehouse(request);
  const planned = plan?.products.map((product) => lineOf(request, warehouse, product));
  const lines = planned?.length ? planned : linesToCount(request, warehouse);
  if (plan) plan.state = '盘点中';
  return form(request, {
    title: '直接盘点',
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '盘点主题', plan?.title ?? `${day(0)}盘点`, required),
        field.hidden('plan', plan?.id ?? ''),
        field.field('radioboxs', 'sort1', '盘点类型', plan?.method ?? 1, {
          source: { options: field.options(countKinds) },
          ...tells('PdStocktakingTypeChangeEvent'),
        }),
        countedWarehouse(warehouse),
        field.lines('intro', '备注', ''),
      ]),
      details(lines),
    ],
    cmdbuttons: [{ dbname: 'bill.dosave', cmdkey: 'bill.dosave', title: '盘点结束' }],
  });
}

/** A line for the client to add. Known ones, which have the same keys, count up or are refused. */
export function addLine<Line>(
  request: PageRequest,
  columns: DetailColumn<Line>[],
  line: Line,
  keys: string,
  refusesKnown: boolean,
): PageDocument {
  const headers = columns.map(({ header }) => ({ name: header.dbname }));
  const set = JSON.stringify({ headers, rows: [columns.map(({ cell }) => cell(line))] });
  const target = `"ok","detailInfoListView",__js_v_vr1,"${keys}","num2",${refusesKnown}`;
  return run(request, `var __js_v_vr1=${set};;window.ScanfResultAddList(${target})`);
}

/** A product for the count, with how much of it there is: one that was scanned, or picked from the list. */
function offer(request: PageRequest, product: Product, isScanned: boolean): PageDocument {
  const line = lineOf(request, chosenWarehouse(request), product);
  return addLine(request, columns, isScanned ? { ...line, counted: 1 } : line, 'ord,unit,ph', !isScanned);
}

const rowsOf = (request: PageRequest) =>
  readList(request.text('detailInfoListView')).map((cells) => ({
    cells,
    product: productById(request.company, cells.ord),
  }));

/** What was found is what there is from now on. */
function save(request: PageRequest): string {
  const { stock } = request.company;
  const warehouse = chosenWarehouse(request);
  const found = new Map<Product, number>();
  for (const { product, cells } of rowsOf(request)) {
    if (cells.num2 === '') refuse(`尚未盘点：${product.title}`);
    found.set(product, (found.get(product) ?? 0) + Number(cells.num2));
  }
  if (!found.size) refuse('盘点明细不能为空');
  for (const [product, quantity] of found) {
    stock.add(product, warehouse, quantity - stock.of(product, warehouse));
  }
  const plan = planOf(request, request.text('plan'));
  if (plan) plan.state = '盘点结束';
  return '盘点结果已保存';
}

const update = (row: number, column: string, value: number) =>
  call(
    'window.ListView.SVR_UpdateCellsValue',
    'detailInfoListView',
    [row],
    column,
    value.toFixed(places.number),
    false,
  );

/** The books may have changed since the count began. */
function refreshBooks(request: PageRequest): PageDocument {
  const { stock } = request.company;
  const warehouse = chosenWarehouse(request);
  return run(
    request,
    ...rowsOf(request).flatMap(({ product, cells }, row) => {
      const book = stock.of(product, warehouse);
      return [
        update(row, 'num1', book),
        ...(cells.num2 ? [update(row, 'num3', Number(cells.num2) - book)] : []),
      ];
    }),
    call('ui.toast', '账面数量刷新成功'),
  );
}

/** A line on a page of its own. */
function lineForm(request: PageRequest): Form {
  const { num1, num2, num3, ph, pyxlh, IsNoKu, ord } = Object.fromEntries(
    ['num1', 'num2', 'num3', 'ph', 'pyxlh', 'IsNoKu', 'ord'].map((name) => [name, request.text(name)]),
  ) as Record<string, string>;
  const product = productById(request.company, ord);
  return {
    title: '盘点明细编辑',
    tools: [saveButton()],
    groups: [
      field.group('base', '基本信息', [
        field.text('title', '产品名称', product.title, readonly),
        field.number('num1', '账面数量', num1!, readonly),
        field.number('num2', '实盘数量', num2!, { unit: product.unit }),
        field.number('num3', '盈亏数量', num3!, readonly),
        field.text('ph', '批号', ph!),
        field.field('serialnumberbox', 'pyxlh', '序列号', pyxlh!),
        field.hidden('IsNoKu', IsNoKu!),
        field.hidden('sort1', request.text('sort1')),
      ]),
    ],
  };
}

/** Products of the warehouse that is counted. */
const productChoice = listPage<Product>({
  title: '选择盘点产品',
  rows: (request) => {
    const warehouse = request.company.warehouses.find(({ id }) => id === Number(request.query.get('ckcls')));
    return warehouse ? inWarehouse(request, warehouse).map(({ product }) => product) : [];
  },
  search: ({ title, code, model, barcode }) => [title, code, model, barcode],
  columns: [
    { dbname: 'title', caption: '产品名称', value: ({ title }) => title },
    { dbname: 'order1', caption: '产品编号', value: ({ code }) => code },
    { dbname: 'type1', caption: '型号', value: ({ model }) => model },
    { dbname: 'opeart', caption: '操作', value: () => '' },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

const countPage = formPage({
  open: openCount,
  changed() {
    const { dbname, fields } = details([]);
    const layout = fields.map((field, place) => ({ dbname: field.dbname, nshow: true, updated: !place }));
    return {
      layouts: [
        { dbname: 'base', visible: true },
        { dbname, visible: true, fields: layout },
      ],
      newbill: { groups: [field.group('base', '基本信息', []), details([])] },
    };
  },
  openLine: lineForm,
  lineButton: refreshBooks,
  scan: (request) => offer(request, productByCode(request.company, request.text('__currcodetext')), true),
  save,
  others: {
    ListViewRowAdd(request) {
      const [row] = request.json<{ ord: number }[]>('__lvwcurrowdata') ?? [];
      return offer(request, productById(request.company, row?.ord), false);
    },
  },
});

export const pages: Pages = {
  'sysn/view/store/kupd/StocktakingAdd.ashx': countPage,
  'sysn/view/store/pandian/InventoryChooseProductList.ashx': productChoice,
};

export const entries: Entry[] = [
  { title: '盘点', ico: 'stocktaking', url: 'sysn/view/store/kupd/StocktakingAdd.ashx' },
];

export const english = {
  汇总盘点: 'By product',
  精确盘点: 'By piece',
  实盘数量: 'Counted quantity',
  刷新账面数量: 'In the books',
  账面数量刷新成功: 'The books were looked up successfully',
  请选择盘点仓库: 'Please select a warehouse',
  尚未盘点: 'Not counted yet',
  盘点明细不能为空: 'There is nothing in the count',
  盘点结果已保存: 'Counted successfully',
};

/** Goods that go from one warehouse to another: moved at once, or asked for and approved. */
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import type { StockMove } from '../company/moves.ts';
import { type Product, productByCode, productById } from '../company/products.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { call, type Form, message, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { tablePage } from '../framework/table.ts';
import { taken } from '../sales/products.ts';
import { scanButton, warehouseIn } from './form-parts.ts';

const folder = 'sysn/view/stock/Pages/KuMoveManage/';

interface Line {
  /** The product's; where a move is approved, the move's. */
  id: number;
  product: Product;
  quantity: number;
  remark: string;
  /** Where it goes, unless that is where all of them go. */
  to?: Warehouse;
}

interface Kind {
  title: string;
  /** The names of its pages begin with this. */
  page: string;
  /** What names a line in the list of those that are chosen. */
  key: 'Id' | 'Row_Id';
  /** The goods leave a warehouse at once. Otherwise somebody says from where, and approves. */
  leaves: boolean;
  saved: string;
}

const accurate: Kind = {
  title: '精确调拨',
  page: 'KuMoveAccurateAdd',
  key: 'Id',
  leaves: true,
  saved: '调拨成功',
};
const summary: Kind = { ...accurate, title: '汇总调拨', page: 'KuMoveSummaryAdd' };
const application: Kind = {
  title: '调拨申请',
  page: 'KuMoveApplyAdd',
  key: 'Row_Id',
  leaves: false,
  saved: '调拨申请已提交',
};

const SOURCE = 'Ck1';
const TARGET = 'Ck2';

const warehouseField = (dbname: string, title: string, chosen?: Warehouse, scans = true) =>
  field.link(dbname, title, chosen, '../../../../../sysn/view/store/warehouse/WarehouseTree.ashx', {
    ...required,
    ...(dbname === SOURCE && tells('SourceChange')),
    ...(scans && { remark: scanButton('getIntoCkScanfPage', '1', 'kumove') }),
  });

// The lines: the client holds them while the form is open

const columnsFor = ({ company }: PageRequest, source?: Warehouse): DetailColumn<Line>[] => [
  carried('id', ({ id }) => id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  ...(source ? [info('stock', '库存数量', ({ product }) => company.stock.of(product, source))] : []),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, quantityColumn),
  ...(source
    ? [info(TARGET, '调入仓库', ({ to }: Line) => to?.title, { uitype: 'linkbox', cansave: 1 })]
    : []),
  info('remark', '备注', ({ remark }) => remark, { cansave: 1 }),
];

const list = (request: PageRequest, lines: Line[], source?: Warehouse) =>
  detailList('movelist', '调拨明细', columnsFor(request, source), new OpenLines('', lines));

const details = (request: PageRequest, kind: Kind, lines: Line[]): Group =>
  field.group('details', '调拨明细', [
    // Goods that somebody asks for are picked from all products, the others from those of their warehouse.
    kind.leaves
      ? field.addingButtons('commonbutton', {
          children: [
            { title: '选择产品', url: `/${folder}KuMoveProducts.ashx?Ck1=@[Ck1]` },
            { title: '扫描添加' },
          ],
        })
      : field.addingButtons('common'),
    list(request, lines, warehouseIn(request, SOURCE)),
  ]);

/** A line as the client keeps it beside the form, for all that add some. */
type Chosen = Partial<Record<string, string | number>>;

const chosenIn = (request: PageRequest, name: string, { key }: Kind) =>
  (request.json<Chosen[]>(name) ?? []).map((line) => ({
    id: Number(line[key]),
    quantity: Number(line.Num1),
  }));

const chosenText = (lines: Pick<Line, 'id' | 'quantity'>[], { key }: Kind) =>
  JSON.stringify(lines.map(({ id, quantity }) => ({ [key]: id, Num1: quantity })));

/** What was scanned or picked since; a product from the list of all products comes with its unit. */
function addedIn(request: PageRequest, kind: Kind): Pick<Line, 'id' | 'quantity'>[] {
  const key = request.number('addData');
  if (!key) return chosenIn(request, 'addData', kind);
  const { product, unit } = taken(request.company, key);
  return [{ id: product.id, quantity: unit.size }];
}

/** The cell of a line holds its name. One that was chosen on the page of the line has its number, too. */
function placeIn({ company }: PageRequest, cell = ''): Warehouse | undefined {
  const id = cell.startsWith('{') ? (JSON.parse(cell) as { value: number | string }).value : cell;
  return company.warehouses.find((one) => one.title === id || one.id === Number(id));
}

/** The lines of the form, with those that a scan has counted or a list has added. */
function linesIn(request: PageRequest, kind: Kind): Line[] {
  const lines = new Map<number, Line>();
  const put = (id: number, quantity: number, { remark = '', to }: Partial<Line> = lines.get(id) ?? {}) => {
    lines.set(id, { id, product: productById(request.company, id), quantity, remark, to });
  };
  for (const { id, num1, remark, [TARGET]: to } of readList(request.text('movelist'))) {
    if (id) put(Number(id), Number(num1), { remark, to: placeIn(request, to) });
  }
  if (request.has('addData')) {
    for (const { id, quantity } of addedIn(request, kind)) {
      put(id, (lines.get(id)?.quantity ?? 0) + quantity);
    }
  } else if (request.has('addType')) {
    for (const { id, quantity } of chosenIn(request, 'listData', kind)) put(id, quantity);
    return [...lines.values()].filter(({ quantity }) => quantity > 0);
  }
  return [...lines.values()];
}

// The forms

const moveForm = (kind: Kind) =>
  formPage({
    open: (request) => openForm(request, kind),
    changed(request) {
      const lines = linesIn(request, kind);
      const keep = request.has('addData') ? 'window.UpdateListData' : 'window.UpdateScanListData';
      return {
        newbill: { groups: [details(request, kind, lines)] },
        scripttext: call(keep, chosenText(lines, kind)),
      };
    },
    openLine: (request) => lineForm(request, kind.leaves),
    scan: (request) => scan(request, kind),
    save: (request) => save(request, kind),
  });

const openForm = (request: PageRequest, kind: Kind): Form => ({
  title: kind.title,
  value: '',
  groups: [
    field.group('base', '基本信息', [
      ...(kind.leaves ? [warehouseField(SOURCE, '调出仓库')] : []),
      warehouseField(TARGET, '调入仓库', undefined, kind.leaves),
      field.date('date3', '调拨日期', day(0), required),
      field.hidden('listData', '[]'),
    ]),
    details(request, kind, []),
  ],
  tools: [saveButton(kind.leaves ? '确认调拨' : '提交申请')],
});

/** One line on a page of its own. The form below takes what is saved there. */
const lineForm = (
  request: PageRequest,
  leaves = false,
  to = placeIn(request, request.text(TARGET)),
): Form => ({
  title: '调拨明细编辑',
  value: request.text('id'),
  groups: [
    field.group('line', '产品信息', [
      field.text('title', '产品名称', request.text('title'), readonly),
      field.number('num1', '数量', request.text('num1'), { ...required, unit: request.text('unitname') }),
      ...(leaves ? [{ ...warehouseField(TARGET, '调入仓库', to), notnull: 0 } as const] : []),
      field.lines('remark', '备注', request.text('remark')),
    ]),
  ],
  tools: [saveButton()],
});

function checkLines(request: PageRequest, lines: Line[], source?: Warehouse): void {
  if (!lines.length) refuse('请添加调拨明细');
  for (const { product, quantity } of lines) {
    if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (source && quantity > request.company.stock.of(product, source)) refuse(`库存不足：${product.title}`);
  }
}

function save(request: PageRequest, kind: Kind): string {
  const { company } = request;
  const lines = linesIn(request, kind);
  const target = warehouseIn(request, TARGET) ?? refuse('请选择调入仓库');
  const source = kind.leaves ? (warehouseIn(request, SOURCE) ?? refuse('请选择调出仓库')) : undefined;
  if (source && [target, ...lines.map(({ to }) => to)].includes(source)) refuse('调入仓库不能与调出仓库相同');
  checkLines(request, lines, source);
  const date = request.text('date3');
  const code = `DB${date.replaceAll('-', '')}-${company.nextId()}`;
  for (const { product, quantity, remark, to = target } of lines) {
    const move: StockMove = {
      id: Math.max(...company.moves.map(({ id }) => id)) + 1,
      code,
      title: `${product.title}调拨`,
      // Until it is approved, the place with the most of it.
      from: source ?? fullest(request, product, to),
      to,
      applicant: company.user,
      product,
      quantity,
      date,
      arrival: '',
      state: source ? '调拨中' : '待审批',
      remark,
    };
    company.moves.unshift(move);
    if (source) company.stock.add(product, source, -quantity);
  }
  return kind.saved;
}

const fullest = ({ company: { warehouses, stock } }: PageRequest, product: Product, to: Warehouse) =>
  warehouses
    .filter((one) => one !== to)
    .reduce((best, one) => (stock.of(product, one) > stock.of(product, best) ? one : best));

// Scanning

const scanPage = (kind: Kind) =>
  formPage({
    open: (request) => ({
      title: '扫描产品',
      groups: [
        field.group('base', '扫描明细', [
          detailList(
            'scanlist',
            '扫描明细',
            columnsFor(request).filter(({ header }) => ['id', 'title', 'num1'].includes(header.dbname!)),
            new OpenLines<Line>('', []),
          ),
        ]),
      ],
      script: call('window.UpdateScanListData', request.text('listData') || '[]'),
    }),
    scan: (request) => scan(request, kind),
  });

/** A code of the terminal, or of the page over the camera. */
function scan(request: PageRequest, kind: Kind): PageDocument {
  const product = productByCode(request.company, request.text('__currcodetext'));
  const lines = chosenIn(request, 'listData', kind);
  const { id, title, unit, shape } = product;
  const quantity = (lines.find((line) => line.id === id)?.quantity ?? 0) + 1;
  const source = warehouseIn(request, SOURCE);
  if (source && quantity > request.company.stock.of(product, source)) refuse(`库存不足：${title}`);
  const all = [...lines.filter((line) => line.id !== id), { id, quantity }];
  const num1 = all.reduce((sum, line) => sum + line.quantity, 0);
  const entry = { id, title, num1, listcount: all.length, productPhoto: `/pictures/${shape}.svg` };
  return run(
    request,
    call('window.AddScanfItem', { id, title, num1: quantity, unitname: unit }, entry),
    call('window.UpdateScanListData', chosenText(all, kind)),
    call('window.UpdateScanAddData', chosenText([{ id, quantity: 1 }], kind)),
  );
}

// Picking from what lies in the warehouse

const sourceOf = ({ company, query }: PageRequest) =>
  company.warehouses.find(({ id }) => id === Number(query.get(SOURCE)));

const products = tablePage<Product>({
  title: '选择库存',
  rows: (request) =>
    request.company.products.filter((product) => request.company.stock.of(product, sourceOf(request)) > 0),
  search: ({ title, code, model, barcode }) => [title, code, model, barcode],
  cells: (product, request) => ({
    id: product.id,
    title: product.title,
    code: product.code,
    stock: `${request.company.stock.of(product, sourceOf(request))}${product.unit}`,
    picture: `pictures/${product.shape}.svg`,
    opens: '_url',
  }),
  fields: [
    { caption: '产品图片', text: '{@picture}' },
    { text: '{@title}' },
    { caption: '产品编号', text: '{@code}' },
    { caption: '库存数量', text: '{@stock}' },
    { text: '加入', url: 'KuMoveChoose.ashx?product={@id}', action: '{@opens}' },
  ],
});

const chooseProduct: Page = (request) =>
  message(request, '加入成功', {
    data: chosenText([{ id: Number(request.query.get('product')), quantity: 1 }], accurate),
  });

// Approving

/** What was asked for together and still waits, with what the form says of it. */
function waitingMoves(request: PageRequest) {
  const { company, query } = request;
  const first = company.moves.find(({ id }) => id === Number(query.get('ord')));
  const moves = company.moves.filter(({ code, state }) => code === first?.code && state === '待审批');
  if (!moves.length) refuse('该调拨单已处理');
  const posted = new Map(readList(request.text('movelist')).map((cells) => [Number(cells.id), cells]));
  const lineOf = ({ id, product, quantity, remark = '' }: StockMove): Line => {
    const cells = posted.get(id);
    return { id, product, quantity: Number(cells?.num1 ?? quantity), remark: cells?.remark ?? remark };
  };
  return { moves, posted, lineOf };
}

const approval = formPage({
  open(request) {
    const { moves, lineOf } = waitingMoves(request);
    const { id, code, applicant, from, to } = moves[0]!;
    return {
      title: '调拨审批',
      value: id,
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '调拨编号', code, readonly),
          field.text('applicant', '申请人', applicant.name, readonly),
          warehouseField(SOURCE, '调出仓库', from),
          warehouseField(TARGET, '调入仓库', to),
        ]),
        field.group('details', '调拨明细', [list(request, moves.map(lineOf))]),
      ],
      tools: [saveButton('同意')],
    };
  },
  held: waitingMoves,
  changed: () => {},
  openLine: (request) => lineForm(request),
  save(request, { moves, posted, lineOf }) {
    const { company } = request;
    const from = warehouseIn(request, SOURCE) ?? refuse('请选择调出仓库');
    const to = warehouseIn(request, TARGET) ?? refuse('请选择调入仓库');
    if (from === to) refuse('调入仓库不能与调出仓库相同');
    const approved = moves.filter(({ id }) => posted.has(id));
    checkLines(request, approved.map(lineOf), from);
    for (const one of approved) {
      Object.assign(one, { ...lineOf(one), from, to, state: '调拨中' });
      company.stock.add(one.product, from, -one.quantity);
    }
    for (const one of moves) if (!posted.has(one.id)) company.moves.splice(company.moves.indexOf(one), 1);
    return '审批成功';
  },
});

export const pages: Pages = {
  ...Object.fromEntries(
    [accurate, summary, application].flatMap((kind) => [
      [`${folder}${kind.page}.ashx`, moveForm(kind)],
      [`${folder}${kind.page}Scan.ashx`, scanPage(kind)],
    ]),
  ),
  [`${folder}KuMoveProducts.ashx`]: products,
  [`${folder}KuMoveChoose.ashx`]: chooseProduct,
  [`${folder}KuMoveApplyApprove.ashx`]: approval,
};

export const english = {
  调拨明细: 'Lines of the move',
  调拨明细编辑: 'Edit lines of the move',
  确认调拨: 'Move',
  提交申请: 'Submit',
  选择库存: 'Select from stock',
  调拨成功: 'Moved successfully',
  调拨申请已提交: 'The move was asked for',
  请选择调出仓库: 'Please select the warehouse to take from',
  请选择调入仓库: 'Please select the warehouse to move to',
  调入仓库不能与调出仓库相同: 'The warehouses must differ',
  请添加调拨明细: 'Please add lines',
};

/** Goods that come in: applied for, at once, or as chosen lines of an application. */
import { randomUUID } from 'node:crypto';
import type { ColumnHeader, Group, PageDocument, ToolButton } from '../../src/shell/page-document.ts';
import { applyFor, type StockInApplication, stockInLine, type StockInLine } from '../company/applications.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { locationsIn } from '../company/locations.ts';
import { round } from '../company/prices.ts';
import { productByCode, productById } from '../company/products.ts';
import { linesLeft } from '../company/stock.ts';
import { BOX } from '../company/units.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { answer, call, callback, callWith, form, places, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  cellValue,
  type DetailColumn,
  detailList,
  info,
  input,
  openedForm,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { codePage, formPage, openLineOn } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import { serialPage } from './serials.ts';
import { scanButton, warehouseField, warehouseIn } from './form-parts.ts';

export type Column = DetailColumn<StockInLine>;

const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);

const units = (isBoxed: boolean) =>
  `__json:${JSON.stringify({
    fieldvalue: isBoxed ? '1' : '0',
    text: isBoxed ? '箱' : '无',
    source: { options: [{ n: '无', v: '0' }, { n: '箱', v: '1' }] }, // prettier-ignore
  })}`;
export const boxesOf = ({ quantity, boxes }: StockInLine) => boxes || round(quantity / BOX);

/** The client shows batch and serial number of its own accord. */
export const columns: Column[] = [
  carried('id', ({ id }) => id),
  carried('ProductID', ({ product }) => product.id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'AssistUnit_HasOtherUnit' }, cell: () => 1 },
  { header: { dbname: 'AssistUnit_UnitIsNull' }, cell: ({ isBoxed }) => (isBoxed ? 0 : 1) },
  input('num1', '数量', ({ quantity }) => quantity, { ...quantityColumn, ...computes('num1') }),
  { ...input('ph', '批号', ({ batch }) => batch, { display: 'hidden' }), shown: false },
  {
    ...input('xlh', '序列号', ({ serials }) => serials, {
      display: 'hidden',
      uitype: 'serialnumberbox',
      autocomplete: {
        barico: true,
        barevent: { callback: 'url:Serials.ashx' },
      },
    }),
    shown: false,
  },
  input('AssistUnit', '辅助单位', ({ isBoxed }) => units(isBoxed), {
    uitype: 'selectbox',
    ...tells('ChangeAssistUnit'),
  }),
  { header: { dbname: 'assistunitname' }, cell: () => '箱' },
  input('AssistNum', '辅助数量', (line) => (line.isBoxed ? boxesOf(line) : ''), {
    unit: '@assistunitname',
    uitype: 'numberbox',
    numbit: places.number,
    dynattributes: [
      {
        n: 'display',
        v: "code:(@AssistUnit_HasOtherUnit==0||@AssistUnit_UnitIsNull==1)?'disedit':'editable'",
      },
    ],
  }),
];

export const priceColumns: Column[] = [
  input('price1', '单价', ({ price }) => price, {
    uitype: 'moneybox',
    dbtype: 'money',
    numbit: places.money,
    ...computes('price1'),
  }),
  info('money1', '金额', ({ price, quantity }) => round(price * quantity), {
    uitype: 'moneybox',
    numbit: places.money,
    cansave: 1,
  }),
];

/** What is open on a form. */
interface Opened {
  lines: OpenLines<StockInLine>;
  /** Those that the page over the camera has counted. */
  scanned: Set<number>;
}

const openedBy = (request: PageRequest) => openedForm<Opened>(request);

/** The boxes that somebody has counted are those of that quantity. */
const withQuantity = (line: StockInLine, quantity: number): StockInLine =>
  quantity === line.quantity ? line : { ...line, quantity, boxes: undefined };

function typed(line: StockInLine, cells: Record<string, string>): StockInLine {
  const counted = withQuantity(line, Number(cells.num1));
  const isBoxed = cells.AssistUnit === undefined ? line.isBoxed : cells.AssistUnit === '1';
  return {
    ...counted,
    price: Number(cells.price1 ?? line.price),
    batch: cells.ph ?? line.batch,
    // Without a unit, the client posts 0.
    boxes: cells.assistnum ?? (isBoxed ? cells.AssistNum : undefined) ?? counted.boxes,
    serials: cells.xlh ?? line.serials,
    isBoxed,
  };
}

/** Rows that the client has of the lines; those that it has deleted leave. */
function takeLines({ lines }: Opened, request: PageRequest): void {
  const list = ['kuinlist', 'kuoutlist'].find((name) => request.has(name));
  if (!list) return;
  const rows = readList(request.text(list)).flatMap((cells) => {
    const line = lines.find(Number(cells.id));
    return line ? [typed(line, cells)] : [];
  });
  lines.take(rows, request);
}

/** What is open, with the lines as the form holds them. */
function heldBy(request: PageRequest): Opened {
  const opened = openedBy(request);
  takeLines(opened, request);
  return opened;
}

export interface Kind {
  title: string;
  /** Goods go out. */
  isOut?: boolean;
  /** The names of its pages begin with this. */
  page: string;
  /** The page of a line, where it has another name. */
  linePage?: string;
  columns: Column[];
  total?: string;
  /** What becomes of the lines. */
  save(lines: StockInLine[], warehouse: Warehouse, request: PageRequest): void;
  saved: string;
}

function checkLines(lines: StockInLine[]): void {
  for (const { product, quantity } of lines) if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
}

const applying: Kind = {
  title: '入库申请',
  page: 'MobileKuinApply',
  columns,
  save(lines, warehouse, { company }) {
    applyFor(company, warehouse, lines);
  },
  saved: '入库申请成功',
};

const direct: Kind = {
  title: '直接入库',
  page: 'DirectKuin',
  columns: [...columns, ...priceColumns],
  total: 'money1',
  save(lines, warehouse, { company }) {
    for (const { product, quantity } of lines) company.stock.add(product, warehouse, quantity);
  },
  saved: '入库成功',
};

const scanTool: ToolButton = { dbname: 'bill.doscan', cmdkey: 'bill.doscan', title: '扫一扫', ico: 'scan' };

const details = (
  { lines }: Opened,
  { columns, total, isOut }: Pick<Kind, 'columns' | 'total' | 'isOut'>,
): Group =>
  field.group(isOut ? 'kuoutlistgroup' : 'kuinlistgroup', isOut ? '出库明细' : '入库明细', [
    detailList(isOut ? 'kuoutlist' : 'kuinlist', isOut ? '出库明细' : '入库明细', columns, lines, total),
    field.addingButtons('onlyScan', { title: '扫描添加' }),
  ]);

const stockInForm = (kind: Kind) =>
  formPage({
    open: (request) => openForm(request, kind),
    held: heldBy,
    changed: (_, opened) => ({ newbill: { groups: [details(opened, kind)] } }),
    cellChanged: changeUnit,
    openLine: (request) => openLineOn(request, `${kind.linePage ?? `${kind.page}Edit`}.ashx`),
    deleteLine: (request, { lines }) => lines.remove(request.number('keyfieldvalue')),
    save(request, { lines: { lines } }) {
      checkLines(lines);
      kind.save(lines, warehouseIn(request, 'ck') ?? refuse('请选择仓库'), request);
      return kind.saved;
    },
  });

function openForm(request: PageRequest, kind: Kind): PageDocument {
  const opened: Opened = { lines: new OpenLines(randomUUID(), []), scanned: new Set() };
  request.session.forms.set(opened.lines.sign, opened);
  const word = kind.isOut ? '出库' : '入库';
  const document = form(request, {
    title: kind.title,
    groups: [
      field.group('base', '基本信息', [
        field.text('title', `${word}主题`, `${day(0)}${word}`, required),
        warehouseField('ck', `${word}仓库`),
        field.date('date3', `${word}日期`, day(0), required),
        field.lines('intro', '备注', ''),
        field.hidden('formsign', opened.lines.sign),
      ]),
      details(opened, kind),
    ],
    tools: [scanTool],
  });
  // Says where the codes of warehouses are checked.
  document.header.scripttext =
    'el.setAttribute("url", "../../../../sysn/view/store/CkScan.ashx?Billtype=kuin");';
  return document;
}

/** How many boxes there are follows from the unit, and can be edited with one. */
function changeUnit(request: PageRequest): PageDocument {
  const cells = request.json<unknown[]>('__currrowdata') ?? [];
  const isBoxed = String(cellValue(cells[request.number('__cellindex')])) === '1';
  const headers = request.json<ColumnHeader[]>('__lvwheaders') ?? [];
  const quantity = Number(cells[headers.findIndex(({ dbname }) => dbname === 'num1')]);
  const rowindex = request.number('__rowindex');
  const newvalue = isBoxed ? String(round(quantity / BOX)) : '';
  const script = isBoxed ? ".removeAttr('readonly')" : ".attr('readonly','readonly')";
  return answer(
    request,
    { callback: { newdatas: [{ rowindex, celldbname: 'AssistNum', newvalue }] } },
    `$('#AssistNum_${rowindex}')${script}`,
  );
}

// Scanning

/** The first code of a device names the product, the second one the piece. */
const DEVICE = /^01(\d{13})$/;

function scan(request: PageRequest, opened: Opened): PageDocument {
  const { lines, scanned } = opened;
  const { company } = request;
  const code = request.text('__currcodetext');
  const [, device = ''] = DEVICE.exec(code) ?? [];
  const pending = request.text('CurrentProductId');
  if (device) {
    const product = productByCode(company, device);
    const summary = { msg: '请扫描产品的序列号', cptitle: product.title, DiText: code };
    const context = { CurrentProductId: product.id, scanCodeType: 1, CurrentUnitId: 1 };
    return run(request, callWith('window.AddScanfItem', { ...summary, ...context }, {}));
  }
  const product = pending ? productById(company, pending) : productByCode(company, code);
  const known = lines.lines.find((line) => line.product === product);
  const serials = known?.serials ? known.serials.split(',') : [];
  if (pending && serials.includes(code)) refuse(`序列号重复：${code}`);
  const line = {
    ...withQuantity(known ?? stockInLine(company.nextId(), product, 0), (known?.quantity ?? 0) + 1),
    serials: [...serials, ...(pending ? [code] : [])].join(','),
  };
  lines.put(line);
  scanned.add(line.id);
  const { id, title, unit } = product;
  const num1 = String(line.quantity);
  const summary = {
    id,
    cptitle: title,
    unitname: unit,
    num1,
    listcount: scanned.size,
    clean: '1',
    DiText: '',
    isOpAssistUnit: 'True',
    isOpenAssistUnitConversion: 'True',
    assistunitname: '箱',
    assistunit: 1,
    bl: 1 / BOX,
  };
  return run(request, callWith('window.AddScanfItem', summary, { id: line.id, title, num1, unitname: unit }));
}

function scannedBy(request: PageRequest): Opened {
  const opened = heldBy(request);
  const { lines } = opened;
  for (const { id, num1, assistnum } of readList(request.text('scanlist'))) {
    const line = lines.find(Number(id));
    if (line && Number(num1) > 0) {
      const counted = withQuantity(line, Number(num1));
      lines.put({ ...counted, boxes: assistnum || counted.boxes });
    } else if (line) lines.remove(line.id);
  }
  return opened;
}

const scanColumns = [
  ...columns.filter(({ header }) => ['id', 'title', 'num1'].includes(header.dbname!)),
  // Boxes are counted over the camera where goods go out.
  carried('assistnum', boxesOf),
];

/** Codes of the terminal and of the page over the camera, and the quantities that were changed there. */
const scanPage = formPage({
  open(request) {
    const { lines, scanned } = scannedBy(request);
    scanned.clear();
    return {
      title: '扫描产品',
      tools: [],
      groups: [
        field.group('base', '扫描明细', [
          field.hidden('formsign', lines.sign),
          ...['CurrentProductId', 'scanCodeType', 'DiText', 'CurrentUnitId'].map((name) =>
            field.hidden(name, ''),
          ),
          detailList('scanlist', '扫描明细', scanColumns, new OpenLines<StockInLine>(lines.sign, [])),
        ]),
      ],
      script: `var ScanfItem=${JSON.stringify({ listcount: 0 })}`,
    };
  },
  held: scannedBy,
  scan,
  save: () => {},
});

// One line on a page of its own

type FindLine = (request: PageRequest) => { lines: OpenLines<StockInLine>; put(line: StockInLine): void };

const linePageOf = (find: FindLine) => {
  const lineOf = (request: PageRequest) =>
    find(request).lines.find(Number(request.query.get('line'))) ?? refuse('该明细已被删除');

  return formPage({
    open(request) {
      const line = lineOf(request);
      const { product, quantity, price, batch, location, remark } = line;
      const locations = field.options(locationsIn(request.company, request.number('ck')));
      return {
        title: '明细编辑',
        groups: [
          field.group('line', '产品信息', [
            field.text('title', '产品名称', product.title, readonly),
            field.number('num1', '数量', quantity, { ...required, ...computes('num1'), unit: product.unit }),
            field.money('price1', '单价', price, computes('price1')),
            field.money('money1', '金额', round(price * quantity), computes('money1')),
            // The client doesn't work these out on the page of a stock-out application.
            ...(request.path.includes('MobileKuoutListEdit')
              ? []
              : [
                  field.number('assistBl', '辅助单位比例', 1 / BOX, readonly),
                  field.number('AssistNum', '辅助数量', boxesOf(line), { ...readonly, unit: '箱' }),
                ]),
            field.text('ph', '批号', batch),
            field.select('WareHousePositionID', '库位', location, locations, {
              remark: scanButton('getIntoKwScanfPage', '1', 'kuin'),
            }),
            field.hidden('ck', request.text('ck')),
            field.lines('intro', '备注', remark),
            field.hidden('formsign', find(request).lines.sign),
          ]),
        ],
      };
    },
    save(request) {
      const changed = typed(lineOf(request), {
        num1: request.text('num1'),
        price1: request.text('price1'),
        ph: request.text('ph'),
      });
      checkLines([changed]);
      find(request).put({
        ...changed,
        location: request.number('WareHousePositionID'),
        remark: request.text('intro'),
      });
      return run(request, call('ui.toast', '保存成功'), call('ui.close'));
    },
  });
};

const linePage = linePageOf((request) => {
  const { lines } = heldBy(request);
  return { lines, put: (line) => lines.put(line) };
});

export const pagesOf = (folder: string, kind: Kind): [string, Page][] => [
  [`${folder}${kind.page}.ashx`, stockInForm(kind)],
  [`${folder}${kind.page}Scan.ashx`, scanPage],
  [`${folder}${kind.linePage ?? `${kind.page}Edit`}.ashx`, linePage],
  [`${folder}Serials.ashx`, serials],
];

// The code of a warehouse is its number behind "CK"

/** The page over the camera that scans a warehouse, and what its codes stand for. */
const scanWarehouse = codePage('仓库扫描', ({ company }, code) => {
  const [, id] = /^CK(\d+)$/i.exec(code) ?? [];
  const warehouse = company.warehouses.find((one) => one.id === Number(id)) ?? refuse('没有登记的仓库码');
  return ['returnCkData', { id: warehouse.id, ckName: warehouse.title }];
});

export const codes = ({ warehouses }: Company) =>
  warehouses.map(({ id, title }) => ({ code: `CK${id}`, title: `仓库：${title}` }));

// Lines of an application, chosen on the phone

const applicationOf = ({ company, query }: PageRequest) =>
  company.applications.find(({ id }) => id === Number(query.get('ord'))) ?? refuse('该入库申请不存在');

/** The client posts the lines that are ticked, and no others. The application stays as it is until they come in. */
function chosenOf(request: PageRequest) {
  const application = applicationOf(request);
  const rows = new Map(readList(request.text('kuinlist')).map((cells) => [Number(cells.id), cells]));
  const chosen = application.picked
    .filter(({ id }) => rows.has(id))
    .map((line) => typed(line, rows.get(line.id)!));
  return { application, chosen };
}

const linesGroup = ({ id, picked }: StockInApplication) =>
  details({ lines: new OpenLines(String(id), picked), scanned: new Set() }, applying);

const chooseLines = formPage({
  open(request) {
    const application = applicationOf(request);
    const { id, code, warehouse, lines } = application;
    application.picked = lines.map((line) => ({ ...line }));
    return {
      title: '申请明细入库',
      tools: [],
      groups: [
        field.group('base', '基本信息', [
          field.text('code', '申请编号', code, readonly),
          warehouseField('ck', '入库仓库', warehouse),
          field.date('date3', '入库日期', day(0), required),
          field.hidden('apply', id),
        ]),
        linesGroup(application),
      ],
    };
  },
  held: chosenOf,
  changed: (_, { application }) => ({ newbill: { groups: [linesGroup(application)] } }),
  cellChanged: changeUnit,
  openLine: (request, { application }) =>
    openLineOn(request, 'MobileKuinEdit.ashx', `&ord=${application.id}`),
  deleteLine: () => refuse('不支持该操作'),
  save(request, { application, chosen }) {
    if (!chosen.length) refuse('所选明细已入库');
    checkLines(chosen);
    direct.save(chosen, warehouseIn(request, 'ck') ?? refuse('请选择入库仓库'), request);
    application.lines = linesLeft(application.lines, chosen);
    // Whoever hasn't heard of it can't save them again.
    application.picked = [];
    return '入库成功';
  },
});

/** A product that was scanned joins those on the form. */
const addToApplication: Page = (request) => {
  const application =
    request.company.applications.find(({ id }) => id === request.number('apply')) ??
    refuse('该入库申请不存在');
  const product = productByCode(request.company, request.text('__currcodetext'));
  const known = application.picked.find((line) => line.product === product);
  if (known) known.quantity += 1;
  else application.picked.push(stockInLine(request.company.nextId(), product, 1));
  return callback(request, { newbill: { groups: [linesGroup(application)] } });
};

const chosenLine = linePageOf((request) => {
  const { picked } = applicationOf(request);
  return {
    lines: new OpenLines('', picked),
    put: (line) =>
      picked.splice(
        picked.findIndex(({ id }) => id === line.id),
        1,
        line,
      ),
  };
});

/** The applications of which something is still to come in. */
const openIn = ({ applications }: Company) => applications.filter(({ lines }) => lines.length > 0);

const applicationList = listPage<StockInApplication>({
  title: '待入库',
  rows: ({ company }) => openIn(company),
  search: ({ code, warehouse }) => [code, warehouse.title],
  columns: [
    { dbname: 'code', caption: '主题', value: ({ code }) => code },
    { dbname: 'ck', caption: '入库仓库', value: ({ warehouse }) => warehouse.title },
    { dbname: 'date3', caption: '申请日期', value: ({ date }) => date },
    { dbname: 'count', caption: '产品种数', value: ({ lines }) => lines.length },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  link: 'MobileKuin.ashx?ord={@ord}',
  sort: ['date3'],
});

// Rows that the client puts together

const rowHeaders = ['title', 'ProductID', 'order1', 'type1', 'unit', 'unitname', 'num1'];

/** The client counts known products up, and posts all lines at the end. */
const addByScan = formPage({
  open({ company }) {
    const names = ['ProductID', 'title', 'order1', 'type1', 'unitname', 'num1'];
    const shown = columns.filter(({ header: { dbname = '' } }) => names.includes(dbname));
    const lines = new OpenLines<StockInLine>('', []);
    return {
      title: '扫码入库',
      groups: [
        field.group('base', '基本信息', [
          // The client doesn't scan it here.
          { ...warehouseField('ck', '入库仓库', company.warehouses[0]), remark: '' },
        ]),
        details({ lines, scanned: new Set() }, { columns: shown }),
      ],
      tools: [scanTool, saveButton('确认入库')],
    };
  },
  scan(request) {
    const product = productByCode(request.company, request.text('__currcodetext'));
    const { id, title, code, model, unit } = product;
    const headers = rowHeaders.map((name) => ({ name }));
    const rows = { headers, rows: [[title, id, code, model, unit, unit, 1]] };
    return run(
      request,
      `var __js_v_vr1=${JSON.stringify(rows)};;Bill.ListViewAddRows("kuinlist",__js_v_vr1)`,
    );
  },
  save(request) {
    const lines = readList(request.text('kuinlist')).map(({ ProductID, num1 }) =>
      stockInLine(0, productById(request.company, ProductID), Number(num1)),
    );
    checkLines(lines);
    direct.save(lines, warehouseIn(request, 'ck') ?? refuse('请选择入库仓库'), request);
    return '入库成功';
  },
});

/** The page over the camera that scans a storage location, and what its codes stand for. */
const scanLocation = codePage('库位扫描', ({ company, query }, code) => {
  const { id, title, warehouse } =
    company.locations.find((one) => one.code === code) ?? refuse('没有登记的库位码');
  if (warehouse.id !== Number(query.get('CK'))) refuse('该库位不在所选仓库');
  return ['returnKwData', { id, kwName: title }];
});

const serials = serialPage(({ company }, code) =>
  company.applications.some(({ lines }) => lines.some(({ serials }) => serials.split(',').includes(code))),
);

export const pages: Pages = Object.fromEntries([
  ['sysn/view/store/KwScan.ashx', scanLocation],
  ['sysn/view/store/kuin/MobileKuinList.ashx', applicationList],
  ['sysn/view/store/kuin/MobileKuin.ashx', chooseLines],
  ['sysn/view/store/kuin/MobileKuinEdit.ashx', chosenLine],
  ['sysn/json/store/kuin/add.ashx', addToApplication],
  ['sysn/view/store/kuin/add.ashx', addByScan],
  ...pagesOf('sysn/view/stock/pages/kuin/', applying),
  ...pagesOf('sysn/view/store/kuin/', direct),
  ['sysn/view/store/CkScan.ashx', scanWarehouse],
]);

export const entries: Entry[] = [
  { title: '入库申请', ico: 'draft', url: 'sysn/view/stock/pages/kuin/MobileKuinApply.ashx' },
  { title: '直接入库', ico: 'receiving', url: 'sysn/view/store/kuin/DirectKuin.ashx' },
  { title: '扫码入库', ico: 'scan', url: 'sysn/view/store/kuin/add.ashx' },
  {
    title: '待入库',
    ico: 'task',
    url: 'sysn/view/store/kuin/MobileKuinList.ashx',
    count: (company) => openIn(company).length,
    unit: '单',
  },
];

export const english = {
  扫码入库: 'Stock in by scanning',
  入库成功: 'Stocked in successfully',
  辅助单位: 'Second unit',
  入库明细: 'Stock-in lines',
  确认入库: 'Stock in now',
  申请编号: 'Application number',
  申请日期: 'Applied on',
  申请明细入库: 'Stock in some lines',
  入库申请成功: 'Applied successfully',
  请选择入库仓库: 'Please select the warehouse to stock into',
  所选明细已入库: 'These lines have been stocked in already',
  辅助单位比例: 'Second units in one',
  库位扫描: 'Scan the location',
  没有登记的仓库码: 'Unknown warehouse code',
  没有登记的库位码: 'Unknown location code',
  该库位不在所选仓库: 'This location is in another warehouse',
  请扫描产品的序列号: 'Now scan the serial number of the product',
};

/*
 * Lets a warehouse confirm goods that go out or come in, with further pages for editing one line
 * and for scanning. The folder in the path picks a Way, which supplies the words, the columns, the
 * list of dispatches and the sign of the stock change. The pages share state on the dispatch:
 * "lines" is what is still due, "picked" a working copy of it, and "scanned" what the camera has
 * found. Opening the page refills the working copy, and later requests first write what was typed
 * into it. Only confirming changes the stock and the lines that are due.
 */
import type { CallbackRecord, Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { type Dispatch, type DispatchLine, dispatchLine as newLine } from '../company/dispatches.ts';
import { locationsIn, type StorageLocation } from '../company/locations.ts';
import { productByCode } from '../company/products.ts';
import { linesLeft, quantityOf } from '../company/stock.ts';
import { call, callWith, done, form, message, places, run } from '../framework/answers.ts';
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
import {
  date,
  group,
  hidden,
  lines,
  link,
  number,
  options,
  readonly,
  required,
  select,
  tells,
  text,
} from '../framework/fields.ts';
import { formPage, openLineOn } from '../framework/form.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { assignBatches } from './batches.ts';
import { scanButton, warehouseIn } from './form-parts.ts';

type Column = DetailColumn<DispatchLine>;

const sumOf = (taken: Map<string, number>) =>
  [...taken.values()].reduce((sum, quantity) => sum + quantity, 0);

/** The first cell of a row tells whether it is confirmed. */
const columns: Column[] = [
  carried('@allselectcol', () => ''),
  carried('id', ({ id }) => id),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  info('ph', '批号', ({ batch }) => batch, { cansave: 1 }),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, quantityColumn),
  input('intro', '备注', ({ remark }) => remark),
];

/** Which batches a line takes its goods from. */
const assigned: Column = input(
  'zdNum1',
  '指定批次',
  ({ taken }: DispatchLine) => (taken.size ? sumOf(taken).toFixed(places.number) : ''),
  {
    uitype: 'linkbox',
    autocomplete: {
      barevent: { callback: 'url:SYSN/view/store/kuout/KuoutAppoint.ashx?ck=@[ck]&line=@id&need=@num1' },
    },
  },
);

/** Where in the warehouse a line goes. */
const locationIn = (locations: StorageLocation[]): Column => {
  // All cells of the column share this one list of choices.
  const source = { options: options(locations) };
  const cell = ({ location }: DispatchLine) => {
    // A location that isn't among those of the current warehouse shows as blank, as can happen
    // after another warehouse is chosen.
    const chosen = locations.find(({ id }) => id === location);
    const value = { fieldvalue: chosen?.id ?? '', text: chosen?.title ?? '', source };
    return `__json:${JSON.stringify(value)}`;
  };
  const remark = scanButton('getIntoKwScanfPage', '1', 'kuin');
  return input('WareHousePositionID', '库位', cell, { uitype: 'selectbox', remark });
};

/** How goods that come in are confirmed, and those that go out. */
export interface Way {
  word: '入库' | '出库';
  /**
   * The picked lines are drawn and posted under this name, and the messages about wrong cells
   * point to it.
   */
  list: 'kuinlist' | 'kuoutlist';
  /** The beginning of its pages' names. */
  page: 'KuinExec' | 'KuoutExec';
  /**
   * The label for the dispatch's "customer", which on the way in is titled as the supplier.
   */
  partner: string;
  /**
   * Where dispatchOf looks for the id, so the same number can mean different papers on the two
   * ways.
   */
  all(company: Company): Dispatch[];
  /** What becomes of a quantity in the warehouse. */
  sign: 1 | -1;
  /**
   * Gets the locations of the dispatch's current warehouse. Goods that go out ignore them and show
   * batches instead.
   */
  columns(locations: StorageLocation[]): Column[];
}

export const goesOut: Way = {
  word: '出库',
  list: 'kuoutlist',
  page: 'KuoutExec',
  partner: '客户',
  all: ({ dispatches }) => dispatches,
  sign: -1,
  columns: () => [...columns, assigned],
};

export const comesIn: Way = {
  word: '入库',
  list: 'kuinlist',
  page: 'KuinExec',
  partner: '供应商',
  all: ({ arrivals }) => arrivals,
  sign: 1,
  columns: (locations) => [...columns, locationIn(locations)],
};

/**
 * Any path without a "/kuin/" folder counts as going out, in whatever case it is written. The
 * pages are therefore registered under a folder for each way.
 */
const wayOf = ({ path }: PageRequest) => (/\/kuin\//i.test(path) ? comesIn : goesOut);

const dispatchOf = (request: PageRequest): Dispatch =>
  wayOf(request)
    .all(request.company)
    .find(({ id }) => id === Number(request.query.get('ord'))) ?? refuse('该单据不存在');

/** The lists stand under tabs; the client tells which tab is open. */
function details(company: Company, way: Way, dispatch: Dispatch, isScanned: boolean): Group {
  const { picked, scanned, warehouse } = dispatch;
  // Built anew for each answer, because the choice of locations follows the warehouse.
  const columns = way.columns(locationsIn(company, warehouse.id));
  const list = (dbname: string, open: OpenLines<DispatchLine>, visible: boolean): Field => ({
    ...detailList(dbname, `${way.word}明细`, columns, open),
    notnull: 0,
    visible,
    nshow: visible,
  });
  // The client says of the first list which state of the other it has seen.
  const first = Object.assign(new OpenLines(scanned.sign, picked), { revision: scanned.revision });
  // Both lists are in every answer, and the open tab only decides which is visible.
  const fields = [
    list(way.list, first, !isScanned),
    list('Scanflist', scanned, isScanned),
    { dbname: 'ScanfButtonBG', visible: isScanned, nshow: isScanned },
  ];
  const clear = { dbname: 'clearall', title: '清空', remark: `确定清空${way.word}明细吗？` };
  const name = way === goesOut ? 'kuoutlistgroup' : 'kuinlist';
  return { ...group(name, `${way.word}明细`, fields), cmdbuttons: [clear] };
}

function openPage(request: PageRequest): PageDocument {
  const way = wayOf(request);
  const dispatch = dispatchOf(request);
  // Copies keep typing away from "lines" until the goods are confirmed. Opening the page again
  // drops earlier changes to the picked lines, but leaves the scanned ones. The copies share their
  // "taken" map with the originals, which is harmless as long as that map is replaced and not
  // changed in place.
  dispatch.picked = dispatch.lines.map((line) => ({ ...line }));
  const document = form(request, {
    title: `${way.word}确认`,
    ord: dispatch.id,
    groups: [
      group('base', '基本信息', [
        text('code', `${way.word}编号`, dispatch.code, readonly),
        text('partner', way.partner, dispatch.customer.title, readonly),
        link('ck', '仓库', dispatch.warehouse, '../../../../sysn/view/store/warehouse/WarehouseTree.ashx', {
          remark: scanButton('getIntoCkScanfPage', '1', way === goesOut ? 'kuout' : 'kuin'),
        }),
        date('date3', `${way.word}日期`, dispatch.date),
        lines('intro', '备注', ''),
        { ...hidden('CkPageType', 0), ...tells('CkPageType') },
      ]),
      group('tabs', '', [{ dbname: 'handlemenuButton', visible: true, nshow: true }]),
      details(request.company, way, dispatch, false),
    ],
    tools: [
      {
        dbname: 'bill.dosave',
        cmdkey: 'bill.dosave',
        title: '确认',
        url: `${way.page}.ashx?ord=${dispatch.id}`,
      },
    ],
  });
  // Says where the codes of warehouses are checked.
  document.header.scripttext =
    'el.setAttribute("url", "../../../../sysn/view/store/CkScan.ashx?Billtype=kuin");';
  return document;
}

/**
 * Gives a new line and leaves the old one as it was. An empty batch number clears the batch, since
 * only a missing cell falls back to the old one, whereas an empty or zero location keeps the
 * earlier location.
 */
const typed = (line: DispatchLine, row?: Record<string, string>): DispatchLine =>
  row
    ? {
        ...line,
        quantity: Number(row.num1),
        remark: row.intro ?? '',
        batch: row.ph ?? line.batch,
        location: Number(row.WareHousePositionID) || line.location,
      }
    : line;

/** Keeps what was typed on the lines, and gives those of the open tab that are ticked. */
function takeLines(way: Way, dispatch: Dispatch, request: PageRequest, isScanned: boolean): Set<number> {
  const rows = (list: string) => new Map(readList(request.text(list)).map((row) => [Number(row.id), row]));
  const [picked, scanned] = [rows(way.list), rows('Scanflist')];
  // A line marked "isNews" was just saved on its own page, so the row posted here still has the
  // older values and must not overwrite it. The mark is cleared once the list has been drawn
  // again.
  dispatch.picked = dispatch.picked.map((line) => (line.isNews ? line : typed(line, picked.get(line.id))));
  const warehouse = warehouseIn(request, 'ck');
  // Without a known warehouse in the form, the dispatch keeps the one it has.
  if (warehouse) dispatch.warehouse = warehouse;
  // A request without the scanned list says nothing about it. Without this check its absence would
  // look like a list with no rows.
  if (request.has('Scanflist')) {
    // Starts from the lines held here, so a posted id that no longer has a line is ignored.
    const known = dispatch.scanned.lines.filter(({ id }) => scanned.has(id));
    dispatch.scanned.take(
      known.map((line) => typed(line, scanned.get(line.id))),
      request,
    );
  }
  // Ticks count only on the open tab. Those in the hidden list are posted as well, but must not
  // move goods.
  const shown = [...(isScanned ? scanned : picked)];
  return new Set(shown.flatMap(([id, row]) => (row['@allselectcol'] === '1' ? [id] : [])));
}

interface Held {
  way: Way;
  dispatch: Dispatch;
  /** The second of the two tabs is open. */
  isScanned: boolean;
  /**
   * The ids of the ticked lines, from the open tab alone.
   */
  chosen: Set<number>;
}

/**
 * This does more than look things up: takeLines writes the typed values to the dispatch, so the
 * handlers that get the result work with current quantities.
 */
function heldBy(request: PageRequest): Held {
  const way = wayOf(request);
  const dispatch = dispatchOf(request);
  const isScanned = request.text('CkPageType') === '1';
  return { way, dispatch, isScanned, chosen: takeLines(way, dispatch, request, isScanned) };
}

/** More pieces than this need an approver. */
const MOST = 100;

/**
 * All checks and the question for an approver come before the first write, so an answer that stops
 * early leaves stock and due lines untouched.
 */
function confirm(request: PageRequest, { way, dispatch, chosen }: Held): PageDocument | CallbackRecord {
  const { stock, managers } = request.company;
  const isChosen = ({ id }: DispatchLine) => chosen.has(id);
  const moving = [...dispatch.picked, ...dispatch.scanned.lines].filter(isChosen);
  const problemOf = ({ product, quantity }: DispatchLine) => {
    // Written as a negation so that NaN, from a quantity that isn't a number, is caught along with
    // zero and negative values.
    if (!(quantity > 0)) return `数量必须大于0：${product.title}`;
    // A supplier may bring more than was expected.
    if (way === comesIn) return '';
    // The limits apply to the product over all moving lines, not to one line: two lines of 6 with
    // 10 in stock are both wrong.
    const leaving = quantityOf(moving, product);
    if (leaving > stock.of(product, dispatch.warehouse)) return `库存不足：${product.title}`;
    // Measured against what is still due, not against the working copy, whose quantities the user
    // may have raised.
    return leaving > quantityOf(dispatch.lines, product) ? `超过待出库数量：${product.title}` : '';
  };
  // Has one entry for each picked line, empty where nothing is wrong, so that the index is also
  // the row's place. If only the second of three rows fails, the places are "1".
  const problems = dispatch.picked.map((line) => (isChosen(line) ? problemOf(line) : ''));
  if (problems.some(Boolean)) {
    const places = problems.flatMap((text, place) => (text ? [place] : []));
    const texts = places.map((place) => problems[place]).join('|@@|');
    return run(request, call('ListView.SVR_ShowCellsVerifyInfo', way.list, places.join(), 'num1', texts));
  }
  // The cell messages above cover only the picked list. A problem on a scanned line ends up here,
  // and the first one is refused as a whole.
  const other = moving.map(problemOf).find(Boolean);
  if (other) refuse(other);
  const pieces = moving.reduce((sum, { quantity }) => sum + quantity, 0);
  // Exactly 100 pieces pass, 101 don't. Without an approver the answer is a layer that asks for
  // one, and nothing has moved yet.
  if (pieces > MOST && !request.text('approver')) {
    const approver = select('approver', '审批人', '', options(managers.map(({ id, name }) => ({ id, title: name })))); // prettier-ignore
    const layer = { title: '选择审批人', groups: [group('approval', '选择审批人', [approver])] };
    return { newbill: { layers: [layer] } };
  }
  // Goods that go out are added with a minus. The loop runs over its own array, so taking lines
  // out of the scanned list doesn't disturb it.
  for (const { id, product, quantity } of moving) {
    stock.add(product, dispatch.warehouse, way.sign * quantity);
    dispatch.scanned.remove(id);
  }
  // What was confirmed is taken off what is due, so a dispatch can be confirmed in parts. The next
  // opening of the page copies its picked lines from here.
  dispatch.lines = linesLeft(dispatch.lines, moving);
  const text = `${way.word}成功`;
  // The field is present only when the request comes with the approver's layer, and that case gets
  // a different answer.
  return request.has('approver') ? done(request, text) : message(request, text, { target: 'close' });
}

/**
 * Needs only the dispatch, so the confirming page and the scanning page can both use it.
 */
function scan(request: PageRequest, { dispatch }: Pick<Held, 'dispatch'>): PageDocument {
  const { lines, scanned } = dispatch;
  const product = productByCode(request.company, request.text('__currcodetext'));
  // Scanning can't add a product that isn't due on this dispatch.
  if (!lines.some((line) => line.product === product)) refuse(`单据中没有该产品：${product.title}`);
  const known = scanned.lines.find((line) => line.product === product);
  // A new line starts at 0 and gets its first piece below. A line that already holds 2 goes to 3.
  const line = known ?? newLine(request.company.nextId(), product, 0);
  scanned.put({ ...line, quantity: line.quantity + 1 });
  const { id, title, unit } = product;
  // Relies on the old line object still having its former quantity, which is why a copy was put
  // into the list.
  const num1 = line.quantity + 1;
  const summary = { id, cptitle: title, unitname: unit, num1, listcount: scanned.lines.length, clean: '1' };
  return run(request, callWith('window.AddScanfItem', summary, { id: line.id, title, num1, unitname: unit }));
}

/** A warehouse confirms what has left it or come in: lines picked by hand, or scanned ones. */
const confirmDispatch = formPage({
  open: openPage,
  held: heldBy,
  changed({ company }, { way, dispatch, isScanned }) {
    const shown = details(company, way, dispatch, isScanned);
    // The lists in this answer show the saved values, so from the next request on the posted rows
    // may count again.
    for (const line of dispatch.picked) line.isNews = false;
    const { dbname, fields } = shown;
    const layout = fields.map((field) => ({ dbname: field.dbname, nshow: field.nshow }));
    return {
      layouts: [
        { dbname: 'base', visible: true },
        { dbname: 'tabs', visible: true },
        { dbname, visible: true, fields: layout },
      ],
      newbill: { groups: [shown] },
    };
  },
  openLine: (request, { dispatch }) => openLineOn(request, 'KuLine.ashx', `&ord=${dispatch.id}`),
  deleteLine: (request, { dispatch }) => dispatch.scanned.remove(request.number('keyfieldvalue')),
  // Empties both lists, whichever tab is open. What is due stays in "lines", so opening the page
  // again brings the picked lines back.
  lineButton(request, { way, dispatch }) {
    dispatch.picked = [];
    for (const { id } of dispatch.scanned.lines) dispatch.scanned.remove(id);
    return run(request, call('ui.toast', `${way.word}明细已清空`));
  },
  scan,
  save: confirm,
});

function lineOf(request: PageRequest) {
  const { picked, scanned } = dispatchOf(request);
  // The id may belong to either list, and both the page and its saving look it up this way.
  const line = [...picked, ...scanned.lines].find(({ id }) => id === Number(request.query.get('line')));
  return { scanned, line: line ?? refuse('该明细已被删除') };
}

/** One line on a page of its own. */
const editDispatchLine = formPage({
  open(request) {
    const { product, quantity, batch, remark } = lineOf(request).line;
    return {
      title: '明细编辑',
      groups: [
        group('line', '产品信息', [
          text('title', '产品名称', product.title, readonly),
          number('num1', '数量', quantity, { ...required, unit: product.unit }),
          text('ph', '批号', batch),
          lines('intro', '备注', remark),
        ]),
      ],
    };
  },
  held: lineOf,
  save(request, { scanned, line }) {
    const quantity = request.number('num1');
    if (!(quantity > 0)) refuse('数量必须大于0');
    // Changes the line object itself, which is enough for a picked line because the dispatch holds
    // that same object.
    Object.assign(line, { quantity, batch: request.text('ph'), remark: request.text('intro') });
    // A scanned line must also go through put. A picked one gets the mark that stops takeLines
    // from overwriting it with the older row.
    if (scanned.find(line.id)) scanned.put(line);
    else line.isNews = true;
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  },
});

const scanColumns = columns.filter(({ header }) => ['id', 'title', 'num1'].includes(header.dbname!));

/** The quantities that the user has changed over the camera come with each code, and at the end. */
function scannedInto(request: PageRequest) {
  const dispatch = dispatchOf(request);
  const { scanned } = dispatch;
  // Each row sets a quantity rather than adding to it: "4" makes it 4, while "0" or an empty value
  // removes the line. Ids without a scanned line are skipped.
  for (const { id, num1 } of readList(request.text('scanlist'))) {
    const line = scanned.find(Number(id));
    if (line && Number(num1) > 0) scanned.put({ ...line, quantity: Number(num1) });
    else if (line) scanned.remove(line.id);
  }
  return { dispatch };
}

const scanDispatch = formPage({
  open(request) {
    // The list under the camera starts empty with a count of 0, even if the dispatch already has
    // scanned lines. Those stay where they are.
    const lines = new OpenLines<DispatchLine>(scannedInto(request).dispatch.scanned.sign, []);
    return {
      title: '扫描产品',
      tools: [],
      groups: [group('base', '扫描明细', [detailList('scanlist', '扫描明细', scanColumns, lines)])],
      script: `var ScanfItem=${JSON.stringify({ listcount: 0 })}`,
    };
  },
  held: scannedInto,
  scan,
  // Nothing is left to do, because scannedInto has already stored the last quantities.
  save: () => {},
});

export const pages: Pages = Object.fromEntries(
  [goesOut, comesIn].flatMap((way) => {
    // The folder is what wayOf recognises, so the same four page objects serve both ways. The
    // scanning page's name comes from the confirming one: "KuinExec" becomes "KuinScan".
    const folder = `sysn/view/store/${way === goesOut ? 'kuout' : 'kuin'}/`;
    return [
      [`${folder}${way.page}.ashx`, confirmDispatch],
      [`${folder}${way.page.replace('Exec', 'Scan')}.ashx`, scanDispatch],
      [`${folder}KuLine.ashx`, editDispatchLine],
      [`${folder}KuoutAppoint.ashx`, assignBatches],
    ];
  }),
);

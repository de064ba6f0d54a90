import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import type { Dispatch, DispatchLine } from '../company/dispatches.ts';
import { call, callback, callWith, form, message, run } from '../framework/answers.ts';
import { type DetailColumn, detailList, OpenLines, quantityColumn, readList } from '../framework/details.ts';
import {
  date,
  group,
  hidden,
  lines,
  link,
  number,
  readonly,
  required,
  tells,
  text,
} from '../framework/fields.ts';
import { type Page, type PageRequest, refuse } from '../framework/page.ts';

type Column = DetailColumn<DispatchLine>;

const info = (dbname: string, title: string, cell: Column['cell']): Column => ({
  header: { dbname, title, uitype: 'textbox', visible: true, nshow: true, ...readonly },
  cell,
  shown: true,
});

/** The first cell of a row tells whether it is confirmed. */
const columns: Column[] = [
  { header: { dbname: '@allselectcol', cansave: 1 }, cell: () => '' },
  { header: { dbname: 'id', cansave: 1 }, cell: ({ id }) => id },
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  info('ph', '批号', ({ batch }) => batch),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  {
    header: { ...info('num1', '数量', () => '').header, ...quantityColumn },
    cell: ({ quantity }) => quantity,
    shown: true,
  },
  {
    header: { ...info('intro', '备注', () => '').header, display: 'editable', cansave: 1 },
    cell: ({ remark }) => remark,
    shown: true,
  },
];

export const dispatchOf = ({ company, query }: PageRequest): Dispatch =>
  company.dispatches.find(({ id }) => id === Number(query.get('ord'))) ?? refuse('该出库单不存在');

const list = (dbname: string, open: OpenLines<DispatchLine>, visible: boolean): Field => ({
  ...detailList(dbname, '出库明细', columns, open),
  notnull: 0,
  visible,
  nshow: visible,
});

/** The lists stand under tabs; the client tells which tab is open. */
function details(dispatch: Dispatch, isScanned: boolean): Group {
  const { lines, scanned } = dispatch;
  // The client says of the first list which state of the other it has seen.
  const first = Object.assign(new OpenLines(scanned.sign, lines), { revision: scanned.revision });
  const fields = [
    { dbname: 'handlemenuButton', visible: true, nshow: true },
    list('kuoutlist', first, !isScanned),
    list('Scanflist', scanned, isScanned),
    { dbname: 'ScanfButtonBG', visible: isScanned, nshow: isScanned },
  ];
  const clear = { dbname: 'clearall', title: '清空', remark: '确定清空出库明细吗？' };
  return { ...group('kuoutlistgroup', '出库明细', fields), cmdbuttons: [clear] };
}

const openPage = (request: PageRequest, dispatch: Dispatch): PageDocument =>
  form(request, {
    title: '出库确认',
    ord: dispatch.id,
    groups: [
      group('base', '基本信息', [
        text('code', '出库编号', dispatch.code, readonly),
        text('company', '客户', dispatch.customer.title, readonly),
        link('ck', '仓库', dispatch.warehouse, '../warehouse/WarehouseTree.ashx', readonly),
        date('date3', '出库日期', dispatch.date),
        lines('intro', '备注', ''),
        { ...hidden('CkPageType', 0), ...tells('CkPageType') },
      ]),
      details(dispatch, false),
    ],
    tools: [
      {
        dbname: 'bill.dosave',
        cmdkey: 'bill.dosave',
        title: '确认',
        url: `KuoutExec.ashx?ord=${dispatch.id}`,
      },
    ],
  });

const typed = (line: DispatchLine, row?: Record<string, string>) =>
  row ? { ...line, quantity: Number(row.num1), remark: row.intro ?? '' } : line;

/** Keeps what was typed on the lines, and gives those of the open tab that are ticked. */
function takeLines(dispatch: Dispatch, request: PageRequest, isScanned: boolean): Set<number> {
  const rows = (list: string) => new Map(readList(request.text(list)).map((row) => [Number(row.id), row]));
  const [picked, scanned] = [rows('kuoutlist'), rows('Scanflist')];
  dispatch.lines = dispatch.lines.map((line) => typed(line, picked.get(line.id)));
  if (request.has('Scanflist')) {
    const known = dispatch.scanned.lines.filter(({ id }) => scanned.has(id));
    dispatch.scanned.take(
      known.map((line) => typed(line, scanned.get(line.id))),
      request,
    );
  }
  const shown = [...(isScanned ? scanned : picked)];
  return new Set(shown.flatMap(([id, row]) => (row['@allselectcol'] === '1' ? [id] : [])));
}

function confirm(dispatch: Dispatch, chosen: Set<number>, request: PageRequest): PageDocument {
  const { stock } = request.company;
  const isChosen = ({ id }: DispatchLine) => chosen.has(id);
  const leaving = [...dispatch.lines, ...dispatch.scanned.lines].filter(isChosen);
  for (const { product, quantity } of leaving) {
    if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (quantity > stock.of(product, dispatch.warehouse)) refuse(`库存不足：${product.title}`);
  }
  for (const { id, product, quantity } of leaving) {
    stock.add(product, dispatch.warehouse, -quantity);
    dispatch.scanned.remove(id);
  }
  dispatch.lines = dispatch.lines.filter((line) => !isChosen(line));
  return message(request, '出库成功', { target: 'close' });
}

function scan({ scanned }: Dispatch, request: PageRequest): PageDocument {
  const code = request.text('__currcodetext');
  const product = request.company.products.find((one) => one.barcode === code || one.code === code);
  if (!product) return refuse(`没有登记的条码：${code}`);
  const known = scanned.lines.find((line) => line.product === product);
  const line = known ?? { id: request.company.nextId(), product, quantity: 0, batch: '', remark: '' };
  scanned.put({ ...line, quantity: line.quantity + 1 });
  const { id, title, unit } = product;
  const num1 = line.quantity + 1;
  const summary = { id, cptitle: title, unitname: unit, num1, listcount: scanned.lines.length };
  return run(request, callWith('window.AddScanfItem', summary, { id: line.id, title, num1, unitname: unit }));
}

/** A warehouse confirms what has left it: lines picked by hand, or scanned ones. */
export const confirmDispatch: Page = (request) => {
  const dispatch = dispatchOf(request);
  if (!request.command) return openPage(request, dispatch);
  const isScanned = request.text('CkPageType') === '1';
  const chosen = takeLines(dispatch, request, isScanned);
  switch (request.command) {
    case 'SYSBillFieldCallBack': {
      const { dbname, fields } = details(dispatch, isScanned);
      const layout = fields.map((field) => ({ dbname: field.dbname, nshow: field.nshow }));
      return callback(request, {
        layouts: [
          { dbname: 'base', visible: true },
          { dbname, visible: true, fields: layout },
        ],
        newbill: { groups: [details(dispatch, isScanned)] },
      });
    }
    case 'SysBillMobileShowMoreEditPage':
      return run(
        request,
        call(
          'app.OpenUrl',
          `../../../../sysn/view/store/kuout/KuoutLine.ashx?ord=${dispatch.id}&line=${request.text('__selectlistid')}`,
        ),
      );
    case 'sys.listview.handlebtnclick': {
      dispatch.scanned.remove(request.number('keyfieldvalue'));
      return callback(request, { scripttext: '' });
    }
    case 'SysBillCallBack':
      dispatch.lines = [];
      for (const { id } of dispatch.scanned.lines) dispatch.scanned.remove(id);
      return run(request, call('ui.toast', '出库明细已清空'));
    case 'sys.global.pagescanfcallback':
      return scan(dispatch, request);
    case 'SysBillSave':
      return confirm(dispatch, chosen, request);
    default:
      return refuse('不支持该操作');
  }
};

/** One line on a page of its own. */
export const dispatchLine: Page = (request) => {
  const { lines: picked, scanned } = dispatchOf(request);
  const line =
    [...picked, ...scanned.lines].find(({ id }) => id === Number(request.query.get('line'))) ??
    refuse('该明细已被删除');
  if (request.command === 'SysBillSave') {
    const quantity = request.number('num1');
    if (!(quantity > 0)) refuse('数量必须大于0');
    const changed = { quantity, batch: request.text('ph'), remark: request.text('intro') };
    Object.assign(line, changed);
    if (scanned.find(line.id)) scanned.put(line);
    return run(request, call('ui.toast', '保存成功'), call('ui.close'));
  }
  return form(request, {
    title: '明细编辑',
    tools: [{ dbname: 'bill.dosave', cmdkey: 'bill.dosave', title: '保存' }],
    groups: [
      group('line', '产品信息', [
        text('title', '产品名称', line.product.title, readonly),
        number('num1', '数量', line.quantity, { ...required, unit: line.product.unit }),
        text('ph', '批号', line.batch),
        lines('intro', '备注', line.remark),
      ]),
    ],
  });
};

const scanColumns = columns.filter(({ header }) => ['id', 'title', 'num1'].includes(header.dbname!));

/** The page over the camera. The quantities that the user has changed come with each code, and at the end. */
export const scanDispatch: Page = (request) => {
  const dispatch = dispatchOf(request);
  const { scanned } = dispatch;
  for (const { id, num1 } of readList(request.text('scanlist'))) {
    const line = scanned.find(Number(id));
    if (line && Number(num1) > 0) scanned.put({ ...line, quantity: Number(num1) });
    else if (line) scanned.remove(line.id);
  }
  switch (request.command) {
    case '':
      return form(request, {
        title: '扫描产品',
        groups: [
          group('base', '扫描明细', [
            detailList('scanlist', '扫描明细', scanColumns, new OpenLines<DispatchLine>(scanned.sign, [])),
          ]),
        ],
        script: `var ScanfItem=${JSON.stringify({ listcount: 0 })}`,
      });
    case 'sys.global.pagescanfcallback':
      return scan(dispatch, request);
    default:
      return callback(request, { scripttext: '' });
  }
};

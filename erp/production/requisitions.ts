/**
 * The material of work orders is requisitioned: each product is a line with its materials below it. What several
 * processes need of a material is one line.
 */
import { randomUUID } from 'node:crypto';
import type { CallbackRecord, Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import type { Product } from '../company/products.ts';
import type { WorkOrder } from '../company/work-orders.ts';
import { call, type Form, places, run, saveButton, sheet } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  numeric,
  openedForm,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { reviewers } from '../purchase/submit.ts';
import { materialRecords, type Need, openNeed } from './materials.ts';
import { scanPageOf, type ScannedLine } from './material-scan.ts';

/** What is requisitioned for single needs. */
interface Part {
  need: number;
  quantity: number;
}

/** A product, or one of its materials. */
interface Line extends ScannedLine {
  order: WorkOrder;
  isProduct: boolean;
  /** Of a material, what each piece of the product needs, with what gets lost on top, in percent. */
  perPiece: number;
  waste: number;
  parts: Part[];
}

/** A requisition that someone has open. */
interface Requisition {
  lines: OpenLines<Line>;
  /** The user has agreed to take more than is needed. */
  mayExceed: boolean;
}

const productLine = (order: WorkOrder): Line => ({
  id: order.id * 100,
  order,
  product: order.product,
  isProduct: true,
  quantity: order.quantity,
  perPiece: 0,
  waste: 0,
  parts: [],
});

/** A material with all that is still needed of it. */
function materialLine(request: PageRequest, order: WorkOrder, product: Product): Line {
  const id = order.id * 100 + order.materials.indexOf(product) + 1;
  const { needs } = materialRecords(request.company);
  const own = needs.filter((need) => need.order === order && need.material === product);
  const parts = own.map((need) => ({ need: need.id, quantity: openNeed(need) }));
  const perPiece = own.reduce((sum, need) => sum + need.perPiece, 0);
  const waste = own[0]?.waste ?? 0;
  return { id, order, product, isProduct: false, quantity: sumOf(parts), perPiece, waste, parts };
}

const linesOf = (request: PageRequest, order: WorkOrder): Line[] => [
  productLine(order),
  ...order.materials.map((material) => materialLine(request, order, material)),
];

const sumOf = (parts: { quantity: number }[]) =>
  round(parts.reduce((sum, { quantity }) => sum + quantity, 0));

/** Another quantity is spread over the needs as the one before. */
function withQuantity(line: Line, quantity: number): Line {
  const sum = sumOf(line.parts);
  if (line.isProduct || sum === quantity) return { ...line, quantity };
  const [first, ...others] = line.parts.map((part) => ({
    ...part,
    quantity: sum ? round((part.quantity * quantity) / sum) : 0,
  }));
  const parts = first ? [{ ...first, quantity: round(quantity - sumOf(others)) }, ...others] : [];
  return { ...line, quantity, parts };
}

// The lines on the form

const folder = 'sysn/view/produceV2/';
const ofProduct = (yes: string, no: string) => [{ n: 'display', v: `@isParentNode==1?'${yes}':'${no}'` }];
const idsOf = ({ parts }: Line) => (parts.length > 1 ? parts.map(({ need }) => need).join() : '');

const columns: DetailColumn<Line>[] = [
  carried('id', ({ id }) => id),
  carried('NodeID', ({ id }) => id),
  carried('pid', ({ order, isProduct }) => (isProduct ? '' : order.id * 100)),
  carried('isParentNode', ({ isProduct }) => Number(isProduct)),
  carried('Bl', ({ isProduct, perPiece }) => (isProduct ? '' : perPiece)),
  carried('WastAge', ({ isProduct, waste }) => (isProduct ? '' : waste)),
  carried('listData', ({ parts }) => JSON.stringify(parts)),
  carried('pIds', idsOf),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  info('PoCode', '派工单', ({ order }) => order.code, {
    dynattributes: [{ n: 'kind', v: "@isParentNode==1?'父件产品':'子件物料'" }],
  }),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  {
    header: {
      ...quantityColumn,
      dbname: 'num0',
      title: '生产数量',
      dynattributes: ofProduct('editable', 'hidden'),
    },
    cell: ({ isProduct, quantity }) => (isProduct ? quantity : ''),
    shown: true,
  },
  {
    header: { ...quantityColumn, title: '领料数量', dynattributes: ofProduct('hidden', 'editable') },
    cell: ({ isProduct, quantity }) => (isProduct ? '' : quantity),
    shown: true,
  },
  info('listIds', '合并明细', idsOf, {
    cansave: 1,
    mobileui: {
      linkurl: `../../../../${folder}Pages/Material/MobileOrdersAddMergeList.ashx?listIds={@listIds}`,
    },
  }),
];

const details = ({ lines }: Requisition): Group =>
  field.group('details', '领料明细', [
    field.addingButtons('onlyScan', { title: '扫描添加' }),
    detailList('lllvw', '领料明细', columns, lines),
  ]);

/** A product stands above its materials, whenever they were added. */
function inOrder({ lines }: Requisition): void {
  lines.lines = lines.lines.toSorted((one, other) => one.id - other.id);
}

const orderNamed = (request: PageRequest, id: number): WorkOrder =>
  request.company.workOrders.find((order) => order.id === id) ?? refuse('请选择派工单');

/** A line as it is before anybody changes it. */
function lineWith(request: PageRequest, id: number): Line {
  const order = orderNamed(request, Math.floor(id / 100));
  return linesOf(request, order).find((line) => line.id === id) ?? refuse('该明细已被删除');
}

function held(request: PageRequest): Requisition {
  const opened = openedForm<Requisition>(request);
  if (request.has('lllvw')) {
    const posted = readList(request.text('lllvw')).map(({ id, num0, num1, listData }) => {
      const line = lineWith(request, Number(id));
      const parts = line.isProduct ? [] : (JSON.parse(listData || '[]') as Part[]);
      return withQuantity({ ...line, parts }, Number(line.isProduct ? num0 : num1));
    });
    opened.lines.take(posted, request);
  }
  inOrder(opened);
  return opened;
}

/** The materials of the chosen orders come as new cells, one by one. Without an order, the list comes empty. */
function fill(request: PageRequest, opened: Requisition): CallbackRecord {
  const orders = request.text('PoId').split(',').filter(Boolean).map(Number);
  opened.lines.lines = orders.flatMap((id) => linesOf(request, orderNamed(request, id)));
  if (!orders.length) return { newbill: { groups: [details(opened)] } };
  const update = 'window.ListView.SVR_UpdateCellsValue';
  const cells = opened.lines.lines.flatMap((line, row) =>
    columns.map(({ header, cell }) => call(update, 'lllvw', [row], header.dbname, cell(line), true)),
  );
  return { scripttext: ['window.clearLvwForManuPlanPre()', ...cells].join(';') };
}

// The form

const requisitionForm = formPage({
  open(request): Form {
    const opened: Requisition = { lines: new OpenLines(randomUUID(), []), mayExceed: false };
    request.session.forms.set(opened.lines.sign, opened);
    return {
      title: '生产按单领料',
      name: 'MaterialOrder',
      tools: [],
      groups: [
        field.group('base', '基本信息', [
          field.text('title', '领料主题', `${day(0)}领料`, required),
          field.link(
            'PoTitle',
            '来源单据',
            undefined,
            'ChooseCanMaterialPage.ashx',
            tells('OnPoTitleChange'),
          ),
          { ...field.hidden('PoId', ''), ...tells('OnPoIdChange') },
          field.date('date1', '领料日期', day(0), required),
          field.lines('intro', '备注', ''),
          field.hidden('formsign', opened.lines.sign),
        ]),
        details(opened),
      ],
    };
  },
  held,
  changed: (request, opened) =>
    request.event === 'OnPoIdChange' ? fill(request, opened) : { newbill: { groups: [details(opened)] } },
  openLine(request) {
    const line = lineWith(request, request.number('__selectlistid'));
    return linePage({ ...line, quantity: request.number(line.isProduct ? 'num0' : 'num1') });
  },
  deleteLine: (request, { lines }) => lines.remove(request.number('keyfieldvalue')),
  save,
});

/** A line on a page of its own. The form learns from there what was entered. */
const linePage = ({ product, quantity, isProduct }: Line): Form => ({
  title: '领料明细编辑',
  tools: [saveButton()],
  groups: [
    field.group('line', '产品信息', [
      field.text('title', '产品名称', product.title, readonly),
      field.number(isProduct ? 'num0' : 'num1', isProduct ? '生产数量' : '领料数量', quantity, {
        ...required,
        unit: product.unit,
      }),
    ]),
  ],
});

function save(request: PageRequest, opened: Requisition): PageDocument | string {
  const { company } = request;
  const lines = opened.lines.lines.filter(({ isProduct }) => !isProduct);
  if (!lines.length) refuse('请添加领料明细');
  for (const { product, quantity } of lines) {
    if (!(quantity >= 0)) refuse(`数量不正确：${product.title}`);
    if (quantity > company.stock.of(product)) refuse(`库存不足：${product.title}`);
  }
  const { needs, take } = materialRecords(company);
  const needOf = (part: Part) => needs.find(({ id }) => id === part.need)!;
  const exceeds = lines.some(({ parts }) => parts.some((part) => part.quantity > openNeed(needOf(part))));
  if (exceeds && !opened.mayExceed) {
    opened.mayExceed = true;
    return run(request, call('MobileOrderAddQuestion', '领料数量超过未领料数量，是否继续？'));
  }
  if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request, '审批人'));
  if (!request.text('reviewers')) refuse('请选择审批人');
  const taken = lines.filter(({ quantity }) => quantity > 0);
  for (const { product, quantity, parts } of taken) {
    company.stock.take(product, quantity);
    for (const part of parts) needOf(part).taken += part.quantity;
  }
  take(
    { title: request.text('title'), date: request.text('date1'), state: '已出库' },
    taken.map(({ order, product, quantity }) => ({ order, material: product, quantity })),
  );
  return '领料成功';
}

const sources = listPage<WorkOrder>({
  title: '选择来源单据',
  rows: ({ company }) => company.workOrders,
  search: ({ code, product }) => [code, product.title],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ code, product }) => `${code} ${product.title}` },
    { dbname: 'num', caption: '派工数量', value: ({ quantity }) => quantity },
    { dbname: 'idtitle', value: ({ id }) => id },
    { dbname: 'ord', value: ({ id }) => id },
  ],
  tools: [{ dbname: 'choose', title: '确定', cmdkey: '_url', url: 'ChooseCanMaterialPage.ashx' }],
});

// Scanning

const scanPage = scanPageOf<Requisition>({
  held,
  sign: ({ lines }) => lines.sign,
  /** The code of an order brings all its materials, that of a material one piece more. */
  scan(request, { lines }) {
    const code = request.text('__currcodetext');
    const { workOrders } = request.company;
    const put = (line: Line) => lines.find(line.id) ?? (lines.put(line), line);
    const scanned = workOrders.find((order) => order.code === code);
    if (scanned) return linesOf(request, scanned).map(put)[0]!;
    const holds = ({ materials }: WorkOrder) => materials.some(({ barcode }) => barcode === code);
    const known = workOrders.filter((order) => lines.find(order.id * 100)).find(holds);
    const order = known ?? workOrders.find(holds) ?? refuse(`没有登记的条码：${code}`);
    put(productLine(order));
    const material = order.materials.find(({ barcode }) => barcode === code)!;
    const line = materialLine(request, order, material);
    const more = withQuantity(line, (lines.find(line.id)?.quantity ?? 0) + 1);
    lines.put(more);
    return more;
  },
  change({ lines }, id, quantity) {
    const line = lines.find(id);
    if (!line || Number.isNaN(quantity)) return line;
    if (quantity < 0) refuse(`数量不正确：${line.product.title}`);
    if (quantity === line.quantity) return line;
    lines.put(withQuantity(line, quantity));
    // The materials follow their product, as they do on the form.
    const follows = ({ order, isProduct }: Line) => line.isProduct && !isProduct && order === line.order;
    for (const part of lines.lines.filter(follows))
      lines.put(withQuantity(part, round((quantity * part.perPiece * (100 + part.waste)) / 100)));
    return lines.find(id);
  },
});

// Merged lines

interface MergedNeed {
  id: number;
  need: Need;
  quantity: number;
}

const mergedColumns: DetailColumn<MergedNeed>[] = [
  carried('id', ({ id }) => id),
  info('process', '使用工序', ({ need }) => need.process),
  info('order', '派工单', ({ need }) => need.order.code),
  info('unNum1', '未领料数量', ({ need }) => openNeed(need).toFixed(places.number), numeric),
  {
    header: { ...quantityColumn, title: '领料数量', visible: true, nshow: true, notnull: 1 },
    cell: ({ quantity }) => quantity,
    shown: true,
  },
];

const mergedLines = formPage({
  open(request): Form {
    const { needs } = materialRecords(request.company);
    const merged = (request.json<Part[]>('listData') ?? []).flatMap(({ need: id, quantity }) => {
      const need = needs.find((one) => one.id === id);
      return need ? [{ id, need, quantity }] : [];
    });
    return {
      title: merged[0]?.need.material.title ?? '合并明细',
      groups: [
        field.group('details', '合并明细', [
          detailList('mergelist', '合并明细', mergedColumns, new OpenLines<MergedNeed>(randomUUID(), merged)),
        ]),
      ],
      tools: [saveButton()],
    };
  },
  save(request) {
    const { needs } = materialRecords(request.company);
    const parts = readList(request.text('mergelist')).map(({ id, num1 }) => ({
      need: Number(id),
      quantity: Number(num1),
    }));
    const excess = parts.flatMap((part, place) =>
      part.quantity > openNeed(needs.find(({ id }) => id === part.need)!) ? [place] : [],
    );
    if (excess.length) {
      const texts = excess.map(() => '超过未领料数量').join('|@@|');
      return run(
        request,
        call('ListView.SVR_ShowCellsVerifyInfo', 'mergelist', excess.join(), 'num1', texts),
      );
    }
    const [num1, listData, ids] = [
      sumOf(parts).toFixed(places.number),
      JSON.stringify(parts),
      parts.map(({ need }) => need).join(),
    ];
    return run(
      request,
      call('saveMergeData', num1, listData, ids, ids, JSON.stringify([{ num1, listData }])),
    );
  },
});

export const pages: Pages = {
  [`${folder}Material/MobileOrdersAdd.ashx`]: requisitionForm,
  [`${folder}Material/MobileOrdersBillScan.ashx`]: scanPage,
  [`${folder}Material/ChooseCanMaterialPage.ashx`]: sources,
  [`${folder}Pages/Material/MobileOrdersAddMergeList.ashx`]: mergedLines,
};

export const english = {
  生产按单领料: 'Requisition material',
  领料主题: 'Subject of the requisition',
  来源单据: 'Source documents',
  领料日期: 'Requisitioned on',
  领料数量: 'Requisitioned quantity',
  使用工序: 'For the process',
  未领料数量: 'Still to requisition',
  领料明细: 'Requisitioned lines',
  领料明细编辑: 'Edit requisitioned lines',
  合并明细: 'Merged lines',
  申请领料: 'Requisition',
  选择来源单据: 'Select source documents',
  超过未领料数量: 'More than is still to requisition',
  请添加领料明细: 'Please add material',
  领料成功: 'Requisitioned successfully',
  '领料数量超过未领料数量，是否继续？': 'This is more than is still needed. Go on?',
};

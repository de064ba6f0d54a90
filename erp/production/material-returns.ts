/** What workshops have left of their material goes back to the warehouse, or is booked as waste. */
import { randomUUID } from 'node:crypto';
import type { Group, ListView, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { productByCode } from '../company/products.ts';
import type { Warehouse } from '../company/warehouses.ts';
import { call, callWith, type Form, message, run, saveButton, sheet } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  formSign,
  info,
  openedForm,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Column, listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { reviewers } from '../purchase/submit.ts';
import { warehouseField, warehouseIn } from '../stock/form-parts.ts';
import { type BillKind, materialRecords, type TakenMaterial } from './materials.ts';

/** Some of what a requisition has brought. */
interface Line {
  id: number;
  taken: TakenMaterial;
  quantity: number;
}

/** Units have numbers here. */
const units = ['个', '套', '台', '米', '支', '根', '把', '片', '卷', '盒', '箱'];
const unitOptions = { options: field.choices(units) };

const orderTitle = ({ order }: TakenMaterial) => `${order.code} ${order.product.title}`;

const columns: DetailColumn<Line>[] = [
  carried('id', ({ id }) => id),
  carried('SerialID', ({ taken }) => taken.serials ?? ''),
  info('productPhoto', '产品图片', ({ taken }) => `/pictures/${taken.material.shape}.svg`),
  info('protitle', '产品名称', ({ taken }) => taken.material.title),
  info('order1', '产品编号', ({ taken }) => taken.material.code),
  info('llBH', '领料编号', ({ taken }) => taken.code),
  info('parTitle', '关联单据', ({ taken }) => orderTitle(taken)),
  {
    header: { dbname: 'unit', title: '单位', uitype: 'selectbox', source: unitOptions },
    cell: ({ taken }) => units.indexOf(taken.material.unit) + 1,
  },
  {
    header: {
      ...quantityColumn,
      dynattributes: [{ n: 'display', v: "@SerialID>0?'readonly':'editable'" }],
    },
    cell: ({ quantity }) => quantity,
    shown: true,
  },
];

const remaining = ({ company }: PageRequest) => materialRecords(company).taken.filter(({ left }) => left > 0);

const takenBy = (request: PageRequest, id: unknown): TakenMaterial =>
  remaining(request).find((taken) => taken.id === Number(id)) ?? refuse('该物料已无剩余');

type Lines = OpenLines<Line>;

/** Some pages don't say which form they belong to: it is the one that has opened them. */
const OPENER = 'materialReturn';

const openedBy = (request: PageRequest) => openedForm<Lines>(request, formSign(request) || OPENER);

function noteOpener(request: PageRequest): void {
  const sign = formSign(request);
  if (sign) request.session.forms.set(OPENER, openedForm(request, sign));
}

function held(request: PageRequest): Lines {
  const lines = openedForm<Lines>(request);
  if (!request.has('tllvw')) return lines;
  const posted = readList(request.text('tllvw')).map(({ id, num1 }) => ({
    id: Number(id),
    taken: takenBy(request, id),
    quantity: Number(num1),
  }));
  lines.take(posted, request);
  return lines;
}

interface Kind {
  title: string;
  word: string;
  name: string;
  bill: BillKind;
  state: string;
  /** What becomes of the material beside that it leaves the workshop. */
  book(line: Line, warehouse: Warehouse, request: PageRequest): void;
}

const returning: Kind = {
  title: '生产退料添加',
  word: '退料',
  name: 'ReturnMaterial',
  bill: 'return',
  state: '已入库',
  book({ taken, quantity }, warehouse, { company }) {
    company.stock.add(taken.material, warehouse, quantity);
  },
};

const wasting: Kind = {
  title: '生产废料添加',
  word: '废料',
  name: 'Waste',
  bill: 'waste',
  state: '已报废',
  book() {},
};

const details = (lines: Lines, { word }: Kind): Group =>
  field.group('details', `${word}明细`, [
    field.addingButtons('common'),
    detailList('tllvw', `${word}明细`, columns, lines),
  ]);

const returnForm = (kind: Kind) =>
  formPage({
    open(request): Form {
      const lines: Lines = new OpenLines(randomUUID(), []);
      request.session.forms.set(lines.sign, lines);
      return {
        title: kind.title,
        name: kind.name,
        tools: [],
        groups: [
          field.group('base', '基本信息', [
            field.text('title', `${kind.word}主题`, `${day(0)}${kind.word}`, required),
            // The client doesn't scan it here.
            { ...warehouseField('ck', '入库仓库', request.company.warehouses[0]), remark: '' },
            field.date('date1', `${kind.word}日期`, day(0), required),
            field.lines('intro', '备注', ''),
            field.hidden('formsign', lines.sign),
          ]),
          details(lines, kind),
        ],
      };
    },
    held,
    changed: (_, lines) => ({ newbill: { groups: [details(lines, kind)] } }),
    openLine(request, lines) {
      const { taken } = lines.find(request.number('__selectlistid')) ?? refuse('该明细已被删除');
      const quantity = request.number('num1');
      return {
        title: `${kind.word}明细编辑`,
        tools: [saveButton()],
        groups: [
          field.group('line', '产品信息', [
            field.text('protitle', '产品名称', taken.material.title, readonly),
            field.number('num1', '数量', quantity, { ...required, unit: taken.material.unit }),
          ]),
        ],
      };
    },
    deleteLine: (request, lines) => lines.remove(request.number('keyfieldvalue')),
    save(request, { lines }): PageDocument | string {
      const warehouse = warehouseIn(request, 'ck') ?? refuse('请选择仓库');
      if (!lines.length) refuse('请添加明细');
      for (const { taken, quantity } of lines) {
        if (!(quantity > 0)) refuse(`数量必须大于0：${taken.material.title}`);
        if (quantity > taken.left) refuse(`数量超过剩余数量：${taken.material.title}`);
      }
      if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request, '审批人'));
      if (!request.text('reviewers')) refuse('请选择审批人');
      for (const line of lines) {
        line.taken.left -= line.quantity;
        kind.book(line, warehouse, request);
      }
      materialRecords(request.company).book(
        kind.bill,
        { title: request.text('title'), date: request.text('date1'), state: kind.state },
        lines.map(({ taken: { order, material }, quantity }) => ({ order, material, quantity })),
      );
      return `${kind.word}成功`;
    },
  });

// Scanning

/** A line of a requisition, as the client offers it. */
const offered = (taken: TakenMaterial) => ({
  ID: taken.id,
  protitle: taken.material.title,
  order1: taken.material.code,
  type1: taken.material.model,
  llBH: taken.code,
  parTitle: orderTitle(taken),
  num1: taken.left,
  UnitName: taken.material.unit,
});

/** A code brings what is left of the material, and the user says how much of it goes back. */
const scanPage = formPage({
  open(request): Form {
    noteOpener(request);
    return { title: '扫描产品', tools: [], groups: [] };
  },
  scan(request) {
    const { lines } = openedBy(request);
    const product = productByCode(request.company, request.text('__currcodetext'));
    const left = remaining(request).filter(({ material }) => material === product);
    if (!left.length) refuse(`没有剩余物料：${product.title}`);
    const others = left.filter(({ id }) => !lines.some((line) => line.id === id));
    if (!others.length) refuse('该物料已添加');
    return run(request, call('window.AddScanfItem', others.map(offered)));
  },
  others: {
    SaveOkButtoninfo(request) {
      const chosen = (request.json<{ ID: number; num1: string }[]>('shItem') ?? []).map(({ ID, num1 }) => ({
        id: ID,
        taken: takenBy(request, ID),
        quantity: Number(num1),
      }));
      const opened = openedBy(request);
      opened.lines = [...opened.lines, ...chosen];
      const rows = {
        headers: columns.map(({ header }) => ({ name: header.dbname })),
        rows: chosen.map((line) => columns.map(({ cell }) => cell(line))),
      };
      const [rowSet, command] = callWith('Bill.ListViewAddRows', rows).split(';;');
      return run(request, rowSet!, command!.replace('(', '("tllvw",'));
    },
  },
});

// The list of what is left

const surplusColumns: Column<TakenMaterial>[] = [
  { dbname: 'protitle', caption: '产品名称', value: ({ material }) => material.title },
  { dbname: 'order1', caption: '产品编号', value: ({ material }) => material.code },
  { dbname: 'llBH', caption: '领料编号', value: ({ code }) => code },
  { dbname: 'parTitle', caption: '关联单据', value: orderTitle },
  { dbname: 'num1', caption: '剩余数量', value: ({ left }) => left },
  {
    dbname: 'buttons',
    caption: '加入',
    value: ({ id }) => JSON.stringify([{ url: `MobileSurplusNumber.ashx?add=${id}` }]),
  },
];

const surplusList = listPage<TakenMaterial>({
  title: '领料剩余数量',
  rows: remaining,
  search: ({ material, code }) => [material.title, material.code, material.barcode, code],
  columns: surplusColumns,
});

const surplusPage: Page = (request) => {
  const id = request.query.get('add');
  if (id) {
    const taken = takenBy(request, id);
    const lines = openedBy(request);
    if (lines.find(taken.id)) return refuse('该物料已添加');
    lines.put({ id: taken.id, taken, quantity: taken.left });
    return message(request, '加入成功');
  }
  const answer = surplusList(request) as PageDocument | ListView;
  const list = 'headers' in answer ? answer : answer.body.report!.listview!;
  noteOpener(request);
  // The list names its columns in their order.
  Object.assign(list, { showmaps: surplusColumns.map(({ caption }) => ({ text: caption })) });
  return answer;
};

/** A scanned code is what the list is searched for. */
const searchScan = formPage({
  open: () => ({ title: '扫描产品', tools: [], groups: [] }),
  scan(request) {
    const { code } = productByCode(request.company, request.text('__currcodetext'));
    const search = request.query.get('searckKey') ?? '';
    return run(request, call('app.sendMessage', search, { keywords: code, isScan: false }), call('ui.close'));
  },
});

const folder = 'sysn/uview/produce/Pages/Material/';

export const pages: Pages = {
  [`${folder}MobileReturnMaterialAdd.ashx`]: returnForm(returning),
  [`${folder}MobileWasteAdd.ashx`]: returnForm(wasting),
  [`${folder}MobileWasteAddScanf.ashx`]: scanPage,
  [`${folder}MobileSurplusNumber.ashx`]: surplusPage,
  [`${folder}MobileSurplusNumberSearchScanf.ashx`]: searchScan,
};

export const english = {
  生产退料添加: 'Return material',
  生产废料添加: 'Book waste',
  退料添加: 'Return',
  废料添加: 'Book as waste',
  退料主题: 'Subject of the return',
  废料主题: 'Subject of the waste',
  退料日期: 'Returned on',
  废料日期: 'Wasted on',
  退料明细: 'Returned lines',
  废料明细: 'Wasted lines',
  退料明细编辑: 'Edit returned lines',
  废料明细编辑: 'Edit wasted lines',
  领料编号: 'Requisition number',
  关联单据: 'Related document',
  剩余数量: 'Quantity left',
  领料剩余数量: 'Left of requisitions',
  该物料已无剩余: 'Nothing is left of this material',
  没有剩余物料: 'Nothing is left of this material',
  该物料已添加: 'This material has been added already',
  数量超过剩余数量: 'More than is left',
};

/**
 * Material is requisitioned for projects, and what is left there is returned.
 * `/?open=sysn/view/sales/construction/MaterialOrder.ashx` opens a requisition whose lines are picked.
 */
import type { Field } from '../../src/shell/page-document.ts';
import type { Company } from '../company/company.ts';
import { day } from '../company/dates.ts';
import { round } from '../company/prices.ts';
import type { Product } from '../company/products.ts';
import { call, callWith, run, saveButton } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { address, needs } from './material-choice.ts';
import { addSiteRecord, siteRecords } from './site-lists.ts';

const folder = 'sysn/view/sales/construction/';
const LINES = 'lllvw';

/** Material that a task needs, or that is left of what was taken out. */
interface Material {
  id: number;
  product: Product;
  amount: number;
}

const left = records(({ products }): Material[] =>
  products.slice(0, 4).map((product, place) => ({ id: place + 1, product, amount: 6 + place * 4.5 })),
);

const needed = ({ company }: PageRequest): Material[] =>
  needs(company).flatMap(({ id, product, amount }) => (product ? [{ id, product, amount }] : []));

interface MaterialForm {
  /** What the form is called, and the page on which one of its lines is changed. */
  title: string;
  line: string;
  /** The column that tells its lines apart, and what there is of each. */
  key: string;
  available: string;
  /** Where its lines are picked, and what they may be. */
  picker: string;
  material(request: PageRequest): Material[];
  /** The list that it joins, and in which state. */
  list: string;
  state: string;
  /** What is left of the material once that has been saved. */
  saved?(material: Material, amount: number): void;
  /** The material leaves the store, or comes back to it. */
  book(product: Product, amount: number, company: Company): void;
}

const columnsOf = ({ key, available }: MaterialForm): DetailColumn<Material>[] => [
  carried(key, ({ id }) => id),
  carried('billtype', () => 1),
  info('title', '材料', ({ product }) => product.title),
  info('model', '产品型号', ({ product }) => product.model),
  info('open', available, ({ product, amount }) => `${amount} ${product.unit}`),
  { header: { ...quantityColumn }, cell: ({ amount }) => amount, shown: true },
];

const named = (material: Material[], id: number) =>
  material.find((one) => one.id === id) ?? refuse('明细已变更，请重新打开');

function materialForm(kind: MaterialForm): Page {
  const { title, key, material } = kind;
  const columns = columnsOf(kind);
  return formPage({
    open(request) {
      // A task brings the lines that wait for it, and none can be picked.
      const task = request.query.get('task');
      const lines = task ? material(request).filter(({ id }) => String(id).startsWith(task)) : [];
      const button: Field = { dbname: 'add', title: '添加材料', url: kind.picker };
      return {
        title,
        groups: [
          field.group('base', '基本信息', [
            field.text('title', '主题', `${day(0)}${title.slice(0, 4)}`, required),
            field.select('project', '工程项目', 1, field.options(request.company.projects), required),
          ]),
          field.group('details', '材料明细', [
            ...(task ? [] : [field.addingButtons('ScanfButtonBG', { children: [button] })]),
            detailList(LINES, '材料明细', columns, new OpenLines('', lines)),
          ]),
        ],
      };
    },
    openLine: (request) => ({
      title: kind.line,
      tools: [{ ...saveButton('确定'), cmdkey: 'bill.SaveMobileListItemEditPage()' }],
      groups: [
        field.group('line', '材料', [
          field.hidden(key, request.text(key)),
          field.hidden('billtype', request.text('billtype')),
          field.text('title', '材料', request.text('title'), readonly),
          field.number('num1', '数量', request.text('num1'), required),
        ]),
      ],
    }),
    others: {
      ListViewRowAdd(request) {
        const picked = request.json<Record<string, number>[]>('__lvwcurrowdata') ?? [];
        const chosen = picked.map((row) => named(material(request), Number(row[key])));
        const headers = columns.map(({ header }) => ({ name: header.dbname }));
        const rows = chosen.map((one) => columns.map(({ cell }) => cell(one)));
        return { scripttext: callWith('Bill.ListViewAddRows', { headers, rows }) };
      },
    },
    save(request) {
      const lines = readList(request.text(LINES)).map((cells) => ({
        one: named(material(request), Number(cells[key])),
        amount: Number(cells.num1),
      }));
      if (!lines.length) refuse('请选择材料');
      for (const { one, amount } of lines) {
        if (!(amount > 0) || amount > one.amount) refuse(`数量不正确：${one.product.title}`);
      }
      const { company } = request;
      const project = company.projects.find(({ id }) => id === request.number('project'));
      for (const { one, amount } of lines) {
        kind.saved?.(one, amount);
        addSiteRecord(company, kind.list, {
          title: one.product.title,
          project: project?.title ?? '',
          amount,
          unit: one.product.unit,
          state: kind.state,
        });
      }
      return '保存成功';
    },
  });
}

const requisition: MaterialForm = {
  title: '项目领料添加',
  line: '领料明细编辑',
  key: 'id',
  available: '待领数量',
  picker: `/${address}`,
  material: needed,
  list: 'MaterialOrderList',
  state: '待出库',
  book(product, amount, company) {
    if (amount > company.stock.of(product)) refuse(`库存不足：${product.title}`);
    company.stock.take(product, amount);
    const rest = left(company);
    rest.push({ id: rest.length + 1, product, amount });
  },
};

const materialReturn: MaterialForm = {
  title: '项目退料添加',
  line: '明细编辑',
  key: 'checkid',
  available: '可退数量',
  picker: `/${folder}SurplusMaterial.ashx`,
  material: ({ company }) => left(company),
  list: 'MaterialReturnList',
  state: '待入库',
  saved(material, amount) {
    material.amount = round(material.amount - amount);
  },
  book(product, amount, { stock, warehouses }) {
    stock.add(product, warehouses[0]!, amount);
  },
};

/** A tap on the card of some material says that it has left the store, or is back. */
const booking =
  ({ list, state, book }: MaterialForm): Page =>
  (request) => {
    const { company } = request;
    const record = request.named(siteRecords(company)[list]!);
    const product = company.products.find(({ title }) => title === record?.title);
    if (record?.state !== state || !product) return refuse('该记录已处理');
    book(product, record.amount, company);
    record.state = state.replace('待', '已');
    return run(request, call('ui.toast', '操作成功'), call('app.RefreshPage', 'window'));
  };

const surplus = listPage<Material>({
  title: '项目剩余材料',
  rows: ({ company }) => left(company).filter(({ amount }) => amount > 0),
  search: ({ product }) => [product.title, product.model],
  columns: [
    { dbname: 'protitle', caption: '材料', value: ({ product }) => product.title },
    { dbname: 'productPhoto', caption: '产品图片', value: ({ product }) => `pictures/${product.shape}.svg` },
    { dbname: 'model', caption: '产品型号', value: ({ product }) => product.model },
    { dbname: 'numleft', caption: '剩余数量', value: ({ amount }) => amount, unit: 'unit' },
    {
      dbname: 'order',
      caption: '来源单据',
      value: () => `app.CLinkHtml('@protitle','SiteRecordDetails.ashx?list=MaterialOrderList&ord=1',1,1)`,
    },
    { dbname: 'unit', value: ({ product }) => product.unit },
    { dbname: 'checkid', value: ({ id }) => id },
  ],
});

export const pages: Pages = {
  [`${folder}MaterialOrder.ashx`]: materialForm(requisition),
  [`${folder}MaterialOrderBooking.ashx`]: booking(requisition),
  [`${folder}MaterialReturn.ashx`]: materialForm(materialReturn),
  [`${folder}MaterialReturnBooking.ashx`]: booking(materialReturn),
  [`${folder}SurplusMaterial.ashx`]: surplus,
};

export const entries: Entry[] = [
  { title: '任务领料', ico: 'packing', url: `${folder}MaterialOrder.ashx?task=1` },
];

export const english = {
  任务领料: 'Material for a task',
  项目领料添加: 'Requisition material',
  项目退料添加: 'Return material',
  项目剩余材料: 'Material left on projects',
  可退数量: 'Left there',
  请选择材料: 'Choose material',
  确认领料: 'Take out',
};

/** Products whose production is planned before it is ordered. */
import { randomUUID } from 'node:crypto';
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { productByCode, productById } from '../company/products.ts';
import { type Form, saveButton, sheet } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  openedForm,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { addButton, listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { records } from '../framework/records.ts';
import type { Entry } from '../home/home.ts';
import { reviewers } from '../purchase/submit.ts';
import { taken } from '../sales/products.ts';
import { changeQuantity, scanPageOf, type ScannedLine } from './material-scan.ts';

interface PlannedLine extends ScannedLine {
  needed: string;
}

interface PrePlan {
  id: number;
  title: string;
  date: string;
  lines: PlannedLine[];
}

const plansOf = records(({ products }) => {
  const lines = products
    .filter(({ category }) => category === '电机')
    .slice(0, 2)
    .map((product, place) => ({ id: place + 1, product, quantity: 20 * (place + 1), needed: day(30) }));
  return [{ id: 1, title: '下月电机预计划', date: day(-2), lines }] as PrePlan[];
});

const columns: DetailColumn<PlannedLine>[] = [
  carried('id', ({ id }) => id),
  carried('ProductID', ({ product }) => product.id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title, { cansave: 1 }),
  info('order1', '产品编号', ({ product }) => product.code, { cansave: 1 }),
  { header: { dbname: 'unit' }, cell: ({ product }) => product.unit },
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  {
    header: { ...quantityColumn, title: '预计划数量', uitype: 'changenum' },
    cell: ({ quantity }) => quantity,
    shown: true,
  },
  info('date2', '需求日期', ({ needed }) => needed, {
    uitype: 'datebox',
    type: 'date',
    display: 'editable',
    cansave: 1,
  }),
];

const details = (lines: OpenLines<PlannedLine>): Group =>
  field.group('details', '预计划明细', [
    field.addingButtons('common'),
    detailList('planlvw', '预计划明细', columns, lines),
  ]);

function held(request: PageRequest): OpenLines<PlannedLine> {
  const lines = openedForm<OpenLines<PlannedLine>>(request);
  if (!request.has('planlvw')) return lines;
  const posted = readList(request.text('planlvw')).map(({ id, ProductID, num1, date2 }) => ({
    id: Number(id),
    product: productById(request.company, ProductID),
    quantity: Number(num1),
    needed: date2 ?? '',
  }));
  lines.take(posted, request);
  return lines;
}

/** One that is there already counts up. */
function add(
  request: PageRequest,
  lines: OpenLines<PlannedLine>,
  product: PlannedLine['product'],
  count: number,
): PlannedLine {
  const known = lines.lines.find((line) => line.product === product);
  const line = {
    ...(known ?? { id: request.company.nextId(), product, needed: day(30) }),
    quantity: (known?.quantity ?? 0) + count,
  };
  lines.put(line);
  return line;
}

const planForm = formPage({
  open(request): Form {
    const lines = new OpenLines<PlannedLine>(randomUUID(), []);
    request.session.forms.set(lines.sign, lines);
    return {
      title: '预计划添加',
      name: 'ManuPlanPre',
      tools: [],
      groups: [
        field.group('base', '基本信息', [
          field.text('title', '预计划主题', `${day(0)}预计划`, required),
          field.date('date1', '计划日期', day(0), required),
          field.lines('intro', '备注', ''),
          field.hidden('formsign', lines.sign),
        ]),
        details(lines),
      ],
    };
  },
  held,
  changed(request, lines) {
    if (request.has('addData')) {
      const { product, unit } = taken(request.company, request.number('addData'));
      add(request, lines, product, unit.size);
    }
    return { newbill: { groups: [details(lines)] } };
  },
  /** The whole row is entered anew there. */
  openLine(request, lines) {
    const line = lines.find(request.number('__selectlistid')) ?? refuse('该明细已被删除');
    const { id, product } = line;
    const [quantity, needed] = [request.number('num1'), request.text('date2')];
    return {
      title: '预计划明细编辑',
      tools: [saveButton()],
      groups: [
        field.group('line', '产品信息', [
          field.text('title', '产品名称', product.title, readonly),
          field.text('order1', '产品编号', product.code, readonly),
          field.number('num1', '预计划数量', quantity, { ...required, unit: product.unit }),
          field.date('date2', '需求日期', needed, required),
          field.hidden('id', id),
          field.hidden('ProductID', product.id),
          field.hidden('productPhoto', `/pictures/${product.shape}.svg`),
          field.hidden('unit', product.unit),
          field.hidden('unitname', product.unit),
        ]),
      ],
    };
  },
  deleteLine: (request, lines) => lines.remove(request.number('keyfieldvalue')),
  save(request, { lines }): PageDocument | string {
    if (!request.text('title')) refuse('请填写预计划主题');
    if (!lines.length) refuse('请添加预计划明细');
    for (const { product, quantity } of lines) if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
    if (!request.has('reviewers')) return sheet(request, '选择审批人', reviewers(request, '审批人'));
    if (!request.text('reviewers')) refuse('请选择审批人');
    const plans = plansOf(request.company);
    plans.unshift({ id: plans.length + 1, title: request.text('title'), date: request.text('date1'), lines });
    return '预计划添加成功';
  },
});

const scanPage = scanPageOf<OpenLines<PlannedLine>>({
  held,
  sign: ({ sign }) => sign,
  scan: (request, lines) =>
    add(request, lines, productByCode(request.company, request.text('__currcodetext')), 1),
  change: changeQuantity,
});

const planList = listPage<PrePlan>({
  title: '生产预计划',
  rows: ({ company }) => plansOf(company),
  search: ({ title }) => [title],
  columns: [
    { dbname: 'title', caption: '主题', value: ({ title }) => title },
    { dbname: 'date1', caption: '计划日期', value: ({ date }) => date },
    { dbname: 'count', caption: '产品种数', value: ({ lines }) => lines.length },
    {
      dbname: 'num1',
      caption: '预计划数量',
      value: ({ lines }) => lines.reduce((sum, { quantity }) => sum + quantity, 0),
    },
  ],
  tools: [addButton('MobileManuPlanPreAdd.ashx')],
});

const folder = 'sysn/view/produceV2/ManuPlansPre/';

export const pages: Pages = {
  [`${folder}MobileManuPlanPreList.ashx`]: planList,
  [`${folder}MobileManuPlanPreAdd.ashx`]: planForm,
  [`${folder}MobileManuPlanPreBillScan.ashx`]: scanPage,
};

export const entries: Entry[] = [
  {
    title: '生产预计划',
    ico: 'schedule',
    url: `${folder}MobileManuPlanPreList.ashx`,
    count: (company) => plansOf(company).length,
    unit: '单',
  },
];

export const english = {
  生产预计划: 'Production plans',
  预计划添加: 'Plan production',
  预计划主题: 'Subject of the plan',
  计划日期: 'Planned on',
  预计划明细: 'Planned lines',
  预计划明细编辑: 'Edit planned lines',
  预计划数量: 'Planned quantity',
  请填写预计划主题: 'Please say what is planned',
  请添加预计划明细: 'Please add products',
  预计划添加成功: 'Planned successfully',
};

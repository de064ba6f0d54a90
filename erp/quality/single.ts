/**
 * The inspection of one product that a supplier has brought, in three steps: what is inspected, the inspections of it,
 * and the result. `/?open=SYSN/view/store/caigouQC/caigouQCMobileSingleSummaryAdd.ashx` begins one.
 */
import { randomUUID } from 'node:crypto';
import type { Field } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { failureReasons, handlings, takenAsItIs } from '../company/inspections.ts';
import type { ReceivedLine } from '../company/receipts.ts';
import { places } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  numeric,
  openedForm,
  OpenLines,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { listPage } from '../framework/list.ts';
import { type PageRequest, type Pages, refuse } from '../framework/page.ts';
import type { Entry } from '../home/home.ts';
import {
  askForReviewers,
  checkQuantity,
  goOn,
  type Inspected,
  quantities,
  readResult,
  record,
  resultOf,
  subject,
  uninspected,
  waiting,
} from './results.ts';

const folder = 'SYSN/view/store/caigouQC/';
const page = (name: string) => `caigouQCMobileSingle${name}.ashx`;

/** An inspection that someone has begun. */
interface Open extends Inspected {
  title: string;
  date: string;
  isSaved: boolean;
}

const choice = listPage<ReceivedLine>({
  title: '待检产品',
  rows: waiting,
  search: ({ line: { product }, order }) => [product.title, product.code, order.code],
  columns: [
    { dbname: 'cpname', caption: '产品名称', value: ({ line }) => line.product.title },
    {
      dbname: 'productPhoto',
      caption: '产品图片',
      value: ({ line }, request) => request.address(`pictures/${line.product.shape}.svg`),
    },
    { dbname: 'cgid', caption: '采购编号', value: ({ order }) => order.code },
    { dbname: 'company', caption: '供应商', value: ({ order }) => order.supplier!.title },
    { dbname: 'Num', caption: '收货数量', value: ({ quantity }) => quantity, places: places.number },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

/** What follows from the product. */
function about(request: PageRequest): Field[] {
  const line = chosenLine(request);
  return [
    ...subject(request, line ? `${line.line.product.title}来料质检` : ''),
    field.text('supplier', '供应商', line?.order.supplier?.title ?? '', readonly),
    field.number('Num', '收货数量', line?.quantity ?? '', { ...readonly, unit: line?.line.product.unit }),
  ];
}

/** The product that is chosen, or that the address names. */
function chosenLine(request: PageRequest): ReceivedLine | undefined {
  const product = request.number('product') || Number(request.query.get('product'));
  return waiting(request).find(({ id }) => id === product);
}

const begin = formPage({
  open(request) {
    const line = chosenLine(request);
    const product = line && { id: line.id, title: line.line.product.title };
    return {
      title: '质检添加-单产品',
      tools: [],
      groups: [
        field.group('base', '质检信息', [
          field.link('product', '质检产品', product, `../../../../${folder}${page('Choice')}`, {
            ...required,
            ...tells('ProductChange'),
          }),
          ...about(request),
          field.select('QTMode', '质检方式', '0', [
            { n: '全检', v: '0' },
            { n: '抽检', v: '1' },
          ]),
          field.text('Inspector', '质检人员', request.company.user.name, readonly),
          field.date('date1', '质检日期', day(0), required),
          field.field('uploadbox', 'FileID', '质检报告', ''),
        ]),
      ],
    };
  },
  changed: (request) => ({ newbill: { groups: [field.group('base', '质检信息', about(request))] } }),
  save(request) {
    const line = chosenLine(request) ?? refuse('请选择质检产品');
    const sign = randomUUID();
    request.session.forms.set(sign, {
      title: request.text('title') || refuse('请填写质检主题'),
      line,
      isSample: request.text('QTMode') === '1',
      date: request.text('date1'),
      quantity: uninspected(request, line),
      sample: 0,
      failed: 0,
      isSaved: false,
    } satisfies Open);
    return goOn(request, `${page('DetailedAdd')}?sign=${sign}`);
  },
});

function opened(request: PageRequest): Open {
  const open = openedForm<Open>(request, request.query.get('sign') ?? '');
  return open.isSaved ? refuse('该产品已质检，不能再修改') : open;
}

const passedOrNot = [
  { n: '合格', v: 1 },
  { n: '不合格', v: 0 },
];

const columns: DetailColumn<Open>[] = [
  info('title', '产品名称', ({ line }) => line.line.product.title),
  info('LineTag', '明细', () => '质检明细1', { cansave: 1 }),
  carried('unit', ({ line }) => line.line.product.unit),
  input('NumQC', '质检数量', ({ quantity }) => quantity, { ...numeric, notnull: 1 }),
  input('Result', '明细质检结果', () => 1, { uitype: 'radioboxs', source: { options: passedOrNot } }),
  input('SpResult', '处理结果', () => '', {
    uitype: 'selectbox',
    source: { options: field.choices(handlings) },
    notnull: 1,
  }),
  input('FailOpinion', '不合格原因', () => '', {
    uitype: 'checkboxs',
    source: { options: field.choices(failureReasons) },
  }),
  input('xlh', '序列号', () => '', { display: 'disedit' }),
  input('intro', '备注', () => '', { uitype: 'textarea' }),
];

const inspect = formPage({
  open(request) {
    const open = opened(request);
    const lines = new OpenLines('', [{ ...open, id: 1 }]);
    const list = detailList('QcInfoDetailsListView', '质检明细', columns, lines);
    return {
      title: '产品质检明细',
      tools: [],
      groups: [
        field.group('head', '质检数量', quantities(open, true)),
        { ...field.group('lines', '质检明细', [list]), cmdbuttons: [] },
      ],
    };
  },
  held: opened,
  save(request, open) {
    const quantity = request.number('recnum');
    const sample = open.isSample ? request.number('NumQC') : 0;
    checkQuantity(request, { ...open, quantity, sample });
    const failed = readList(request.text('QcInfoDetailsListView')).filter(({ Result }) => Result === '0');
    Object.assign(open, {
      quantity,
      sample,
      failed: failed.reduce((sum, { NumQC }) => sum + Number(NumQC), 0),
    });
    return goOn(request, `${page('ResultSave')}?sign=${request.query.get('sign')}`);
  },
});

const conclude = formPage({
  open: (request) => ({ title: '质检结果', tools: [], groups: [resultOf(request, opened(request))] }),
  held: opened,
  save(request, open) {
    checkQuantity(request, open);
    const result = readResult(request, open);
    const { parts, passed, failed } = result;
    if (!request.has('reviewers')) {
      if (failed / (passed + failed) > 0.2) request.confirm('不合格率超过20%，是否继续？');
      if (takenAsItIs(parts) > 0) return askForReviewers(request);
    }
    record(request, [{ ...open, ...result }]);
    open.isSaved = true;
    return '质检成功';
  },
});

export const pages: Pages = {
  [folder + page('SummaryAdd')]: begin,
  [folder + page('Choice')]: choice,
  [folder + page('DetailedAdd')]: inspect,
  [folder + page('ResultSave')]: conclude,
};

export const entries: Entry[] = [
  { title: '来料质检', ico: 'quality', url: 'SYSN/view/store/caigouQC/caigouQCMobileSingleSummaryAdd.ashx' },
];

export const english = {
  '质检添加-单产品': 'Inspect a product',
  质检产品: 'Product',
  待检产品: 'Products to inspect',
  质检报告: 'Report',
  质检明细1: 'Inspection lines1',
  请填写质检主题: 'Please enter a subject',
  请选择质检产品: 'Please select a product',
  '不合格率超过20%，是否继续？': 'More than 20% have failed. Go on?',
  '该产品已质检，不能再修改': 'This product has been inspected already',
};

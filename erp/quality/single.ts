/**
 * The inspection of one product that a supplier has brought, in three steps: what is inspected, the inspections of it,
 * and the result. `/?open=SYSN/view/store/caigouQC/caigouQCMobileSingleSummaryAdd.ashx` begins one.
 */
import { randomUUID } from 'node:crypto';
import type { Field, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import {
  failureReasons,
  grades,
  handlings,
  type InspectedPart,
  inspectionCode,
} from '../company/inspections.ts';
import type { ReceivedLine } from '../company/receipts.ts';
import { call, callback, done, form, places, run, saveButton } from '../framework/answers.ts';
import { carried, type DetailColumn, info, input, numeric, readList } from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { hidden, readonly, required, tells } from '../framework/fields.ts';
import { inEnglish } from '../framework/language.ts';
import { listPage } from '../framework/list.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { reviewers } from '../purchase/submit.ts';

const folder = 'SYSN/view/store/caigouQC/';
const page = (name: string) => `caigouQCMobileSingle${name}.ashx`;

/** An inspection that someone has begun. */
interface Open {
  title: string;
  line: ReceivedLine;
  isSample: boolean;
  date: string;
  quantity: number;
  sample: number;
  failed: number;
  isSaved: boolean;
}

/** What has been received and not been inspected yet. */
const waiting = ({ company: { receipts, inspections } }: PageRequest): ReceivedLine[] =>
  receipts
    .flatMap(({ lines }) => lines)
    .filter((line) => !inspections.some((inspection) => inspection.line === line));

const choice = listPage<ReceivedLine>({
  title: '待检产品',
  rows: waiting,
  search: ({ line: { product }, order }) => [product.title, product.code, order.code],
  columns: [
    { dbname: 'cpname', caption: '产品名称', value: ({ line }) => line.product.title },
    {
      dbname: 'productPhoto',
      caption: '产品图片',
      value: ({ line }) => `pictures/${line.product.shape}.svg`,
    },
    { dbname: 'cgid', caption: '采购编号', value: ({ order }) => order.code },
    { dbname: 'company', caption: '供应商', value: ({ order }) => order.supplier!.title },
    { dbname: 'Num', caption: '收货数量', value: ({ quantity }) => quantity, places: places.number },
    { dbname: 'ord', value: ({ id }) => id },
  ],
});

/** The unit of a quantity that is made up of parts, with the button for them. */
const withParts = (unit: string, { session }: PageRequest) =>
  `${session.isChinese ? unit : inEnglish(unit)}<a title="编辑"></a>`;

/** Asks the client to work out what follows from a quantity. */
const counts = (dbname: string, { isSample }: Open) =>
  tells(`client:HandleFieldFormul("${dbname}",${Number(isSample)},${places.number})`);

/** A script that begins with the address of the next step. */
const goOn = (request: PageRequest, address: string) =>
  run(request, `var __js_v_vr1=${JSON.stringify(address)};;${call('app.OpenUrl', address)}`);

/** What the subject of an inspection is about, once its product is known. */
function about(line: ReceivedLine | undefined, title: string): Field[] {
  const subject = line ? `${line.line.product.title}来料质检` : title;
  return [
    field.text('title', '质检主题', subject, required),
    { ...field.text('oldtitle', 'oldtitle', subject), visible: false, nshow: false },
    field.text('supplier', '供应商', line?.order.supplier?.title ?? '', readonly),
    field.number('Num', '收货数量', line?.quantity ?? '', { ...readonly, unit: line?.line.product.unit }),
  ];
}

const begin: Page = (request) => {
  const { company, session } = request;
  const line = waiting(request).find(({ id }) => id === request.number('product'));
  if (request.command === 'SYSBillFieldCallBack') {
    return callback(request, {
      newbill: { groups: [field.group('base', '质检信息', about(line, request.text('title')))] },
    });
  }
  if (request.command !== 'SysBillSave') {
    const [title, ...others] = about(undefined, '');
    return form(request, {
      title: '质检添加-单产品',
      groups: [
        field.group('base', '质检信息', [
          field.link('product', '质检产品', undefined, `../../../../${folder}${page('Choice')}`, {
            ...required,
            ...tells('ProductChange'),
          }),
          title!,
          ...others,
          field.select('QTMode', '质检方式', '0', [
            { n: '全检', v: '0' },
            { n: '抽检', v: '1' },
          ]),
          field.text('Inspector', '质检人员', company.user.name, readonly),
          field.date('date1', '质检日期', day(0), required),
          field.field('uploadbox', 'FileID', '质检报告', ''),
        ]),
      ],
    });
  }
  if (!line) return refuse('请选择质检产品');
  const sign = randomUUID();
  session.forms.set(sign, {
    title: request.text('title') || refuse('请填写质检主题'),
    line,
    isSample: request.text('QTMode') === '1',
    date: request.text('date1'),
    quantity: line.quantity,
    sample: 0,
    failed: 0,
    isSaved: false,
  } satisfies Open);
  return goOn(request, `${page('DetailedAdd')}?sign=${sign}`);
};

function opened(request: PageRequest): Open {
  const open = request.session.forms.get(request.query.get('sign') ?? '') as Open | undefined;
  if (!open) return refuse('页面已过期，请关闭后重新打开');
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

/** Quantities of a sample are only asked for where one is taken. */
function quantities(open: Open, isOpen: boolean): Field[] {
  const { isSample, quantity, sample, line } = open;
  const { unit } = line.line.product;
  const ofSample = { visible: isSample, nshow: isSample };
  return [
    field.number('recnum', '本次质检数量', quantity, {
      ...(isOpen ? required : readonly),
      ...counts('recnum', open),
      unit,
    }),
    field.number('NumQC', '抽检数量', sample, { ...counts('NumQC', open), ...ofSample, unit }),
    field.field('ratebitbox', 'QTRate', '质检率', quantity && (sample / quantity) * 100, {
      ...counts('QTRate', open),
      ...ofSample,
      unit: '%',
    }),
  ];
}

const inspect: Page = (request) => {
  const open = opened(request);
  if (request.command !== 'SysBillSave') {
    return form(request, {
      title: '产品质检明细',
      groups: [
        field.group('head', '质检数量', quantities(open, true)),
        {
          ...field.group('lines', '质检明细', [
            {
              dbname: 'QcInfoDetailsListView',
              uitype: 'listview',
              visible: true,
              nshow: true,
              listview: {
                id: 'QcInfoDetailsListView',
                headers: columns.map(({ header }, index) => ({ ...header, index })),
                rows: [columns.map(({ cell }) => cell(open))],
                showmaps: columns.flatMap(({ shown }, index) => (shown ? [index] : [])),
              },
            },
          ]),
          cmdbuttons: [],
        },
      ],
    });
  }
  const quantity = request.number('recnum');
  if (quantity > open.line.quantity) refuse(`质检数量超过收货数量：${open.line.quantity}`);
  const failed = readList(request.text('QcInfoDetailsListView')).filter(({ Result }) => Result === '0');
  Object.assign(open, {
    quantity,
    sample: open.isSample ? request.number('NumQC') : 0,
    failed: failed.reduce((sum, { NumQC }) => sum + Number(NumQC), 0),
  });
  return goOn(request, `${page('ResultSave')}?sign=${request.query.get('sign')}`);
};

/** A list of options, as a field that the user doesn't see. */
function listed(dbname: string, titles: string[]): Field {
  const value = JSON.stringify(titles.map((Sort1, index) => ({ Sort1, Ord: index + 1 })));
  return { ...hidden(dbname, value), defvalue: value };
}

const share = (dbname: string, title: string, value: number) =>
  field.field('ratebitbox', dbname, title, value, { ...readonly, unit: '%' });

const conclude: Page = (request) => {
  const open = opened(request);
  if (request.command === 'SysBillSave') return save(request, open);
  const { isSample, sample, quantity, failed, line } = open;
  const all = isSample ? sample : quantity;
  const { id, unit } = line.line.product;
  const rate = (value: number) => (all ? (value / all) * 100 : 0);
  return form(request, {
    title: '质检结果',
    groups: [
      field.group('result', '质检结果', [
        ...quantities(open, false),
        field.number('OkNum', '合格', all - failed, {
          ...required,
          ...counts('OkNum', open),
          unit: withParts(unit, request),
        }),
        share('OKRate', '合格率', rate(all - failed)),
        field.number('FailNum', '不合格', failed, {
          ...required,
          ...counts('FailNum', open),
          unit: withParts(unit, request),
        }),
        share('FailRate', '不合格率', rate(failed)),
        field.lines('intro', '质检结论', ''),
        listed('FailOpinionJson', failureReasons),
        listed('SpMxResultJson', handlings),
        listed('QCRankJson', grades),
        hidden('UnitName', unit),
        hidden('ProductID', id),
        hidden('Unit', 1),
        hidden('OkJson', ''),
        hidden('FailJson', ''),
      ]),
    ],
  });
};

interface Part {
  NumQC: string;
  Xlh: string;
  FailOpinionText?: string;
  SpResultText?: string;
}

/** What a quantity is made up of; nothing as long as that wasn't told. */
function parts(request: PageRequest, name: string, title: string, quantity: number): InspectedPart[] {
  const list = request.json<Part[]>(name) ?? [];
  const sum = list.reduce((sum, { NumQC }) => sum + Number(NumQC), 0);
  if (list.length && Math.abs(sum - quantity) > 1e-6) refuse(`明细合计与数量不符：${title}`);
  return list.map(({ NumQC, Xlh, FailOpinionText = '', SpResultText = '' }) => ({
    quantity: Number(NumQC),
    reasons: FailOpinionText,
    handling: SpResultText,
    serials: (JSON.parse(Xlh) as { SerialNumbers: string }).SerialNumbers,
  }));
}

function save(request: PageRequest, open: Open): PageDocument {
  const { company } = request;
  const [passed, failed] = [request.number('OkNum'), request.number('FailNum')];
  const all = open.isSample ? request.number('NumQC') : open.quantity;
  if (!(passed >= 0 && failed >= 0) || Math.abs(passed + failed - all) > 1e-6)
    refuse('合格与不合格数量之和不正确');
  const passing = parts(request, 'OkJson', '合格', passed);
  const failing = parts(request, 'FailJson', '不合格', failed);
  if (failed && !failing.length) refuse('请编辑不合格明细');
  if (failing.some(({ reasons, handling }) => !reasons || !handling)) refuse('请选择不合格原因和处理结果');

  if (!request.has('reviewers')) {
    if (failed / all > 0.2) request.confirm('不合格率超过20%，是否继续？');
    // Whoever takes goods that have failed must be allowed to.
    if (failing.some(({ handling }) => handling === '让步接收')) {
      const layer = {
        title: '选择审批人',
        groups: [reviewers(request, '审批人')],
        commandbuttons: [saveButton()],
      };
      return callback(request, { newbill: { layers: [layer] } });
    }
  }
  const id = company.inspections.length + 1;
  company.inspections.push({
    id,
    code: inspectionCode(open.date, id),
    title: open.title,
    product: open.line.line.product,
    line: open.line,
    inspector: company.user,
    date: open.date,
    quantity: open.quantity,
    passed,
    failed,
    parts: [...passing, ...failing],
    approver: company.managers.find(({ id }) => request.text('reviewers').split(',').includes(String(id))),
  });
  open.isSaved = true;
  return done(request, '质检成功');
}

export const pages: Pages = {
  [folder + page('SummaryAdd')]: begin,
  [folder + page('Choice')]: choice,
  [folder + page('DetailedAdd')]: inspect,
  [folder + page('ResultSave')]: conclude,
};

/** What the inspections of one product and of many have in common: the result, what it is made up of, and its record. */
import type { Field, Group, PageDocument } from '../../src/shell/page-document.ts';
import { applyFor, type StockInApplication } from '../company/applications.ts';
import {
  failureReasons,
  grades,
  handlings,
  type InspectedPart,
  type Inspection,
  inspectionCode,
  takenAsItIs,
} from '../company/inspections.ts';
import { round } from '../company/prices.ts';
import type { ReceivedLine } from '../company/receipts.ts';
import { call, places, run, sheet } from '../framework/answers.ts';
import * as field from '../framework/fields.ts';
import { hidden, readonly, required, tells } from '../framework/fields.ts';
import { inEnglish } from '../framework/language.ts';
import { type PageRequest, refuse } from '../framework/page.ts';
import { reviewers } from '../purchase/submit.ts';

/** A product that is being inspected. */
export interface Inspected {
  line: ReceivedLine;
  isSample: boolean;
  quantity: number;
  sample: number;
  failed: number;
  /** What passed and what failed is made up of, as the client has put it. */
  OkJson?: string;
  FailJson?: string;
  conclusion?: string;
}

/**
 * The subject of an inspection, which follows what is inspected. The client has the one before it from here, or else from
 * the title of a picked row. Where somebody has written another, it keeps that.
 */
export function subject(request: PageRequest, proposed: string, ...picked: (string | undefined)[]): Field[] {
  const isWritten = !['', request.text('oldtitle'), ...picked].includes(request.text('title'));
  if (isWritten) return [];
  return [
    field.text('title', '质检主题', proposed, required),
    { ...field.text('oldtitle', 'oldtitle', proposed), visible: false, nshow: false },
  ];
}

/** How much of what has been received is still to be inspected. */
export const uninspected = ({ company }: PageRequest, line: ReceivedLine): number =>
  company.inspections.reduce(
    (left, one) => (one.line === line ? round(left - one.quantity) : left),
    line.quantity,
  );

export const waiting = (request: PageRequest): ReceivedLine[] =>
  request.company.receipts.flatMap(({ lines }) => lines).filter((line) => uninspected(request, line) > 0);

export function checkQuantity(
  request: PageRequest,
  { line, quantity, isSample, sample }: Omit<Inspected, 'failed'>,
): void {
  const { title } = line.line.product;
  const left = uninspected(request, line);
  if (!left) refuse(`该来料已质检：${title}`);
  if (!(quantity > 0)) refuse(`数量必须大于0：${title}`);
  if (quantity > left) refuse(`质检数量超过待检数量：${title}`);
  if (isSample && !(sample > 0 && sample <= quantity)) refuse(`抽检数量不正确：${title}`);
}

/** Asks the client to work out what follows from a quantity. */
export const counts = (dbname: string, { isSample }: Pick<Inspected, 'isSample'>) =>
  tells(`client:HandleFieldFormul("${dbname}",${Number(isSample)},${places.number})`);

/** A script that begins with the address of the next step. */
export const goOn = (request: PageRequest, address: string) =>
  run(request, `var __js_v_vr1=${JSON.stringify(address)};;${call('app.OpenUrl', address)}`);

/** Quantities of a sample are only asked for where one is taken. */
export function quantities(open: Inspected, isOpen: boolean): Field[] {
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

/** A list of options, as a field that the user doesn't see. */
function listed(dbname: string, titles: string[]): Field {
  const value = JSON.stringify(titles.map((Sort1, index) => ({ Sort1, Ord: index + 1 })));
  return { ...hidden(dbname, value), defvalue: value };
}

const share = (dbname: string, title: string, value: number) =>
  field.field('ratebitbox', dbname, title, value, { ...readonly, unit: '%' });

/** The unit of a quantity that is made up of parts, with the button for them. */
const withParts = (unit: string, { session }: PageRequest) =>
  `${session.isChinese ? unit : inEnglish(unit)}<a title="编辑"></a>`;

/** The result of an inspection, to be completed. */
export function resultOf(request: PageRequest, open: Inspected): Group {
  const { isSample, sample, quantity, failed, line, OkJson = '', FailJson = '' } = open;
  const all = isSample ? sample : quantity;
  const { id, unit } = line.line.product;
  const rate = (value: number) => (all ? (value / all) * 100 : 0);
  const counted = (dbname: string, title: string, value: number) =>
    field.number(dbname, title, value, {
      ...required,
      ...counts(dbname, open),
      unit: withParts(unit, request),
    });
  return field.group('result', '质检结果', [
    ...quantities(open, false),
    counted('OkNum', '合格', all - failed),
    share('OKRate', '合格率', rate(all - failed)),
    counted('FailNum', '不合格', failed),
    share('FailRate', '不合格率', rate(failed)),
    field.lines('intro', '质检结论', open.conclusion ?? ''),
    listed('FailOpinionJson', failureReasons),
    listed('SpMxResultJson', handlings),
    listed('QCRankJson', grades),
    hidden('UnitName', unit),
    hidden('ProductID', id),
    hidden('Unit', 1),
    hidden('OkJson', OkJson),
    hidden('FailJson', FailJson),
  ]);
}

interface Part {
  NumQC: string;
  Xlh: string;
  /** By their places, counted from 1: the names that come with them are in the user's language. */
  FailOpinion?: string;
  SpResult?: string;
}

/** What a quantity is made up of; nothing as long as that wasn't told. */
function partsOf(text: string, title: string, quantity: number): InspectedPart[] {
  // What was told of it before there was none left doesn't count.
  const list = text && quantity ? (JSON.parse(text) as Part[]) : [];
  const sum = list.reduce((sum, { NumQC }) => sum + Number(NumQC), 0);
  if (list.length && Math.abs(sum - quantity) > 1e-6) refuse(`明细合计与数量不符：${title}`);
  return list.map(({ NumQC, Xlh, FailOpinion = '', SpResult }) => ({
    quantity: Number(NumQC),
    reasons: failureReasons
      .filter((_, place) => FailOpinion.split(',').includes(String(place + 1)))
      .join('，'),
    handling: handlings[Number(SpResult) - 1] ?? '',
    serials: (JSON.parse(Xlh) as { SerialNumbers: string }).SerialNumbers,
  }));
}

/** What of a quantity has passed and failed, and what that is made up of. */
export function readResult(request: PageRequest, { isSample, quantity }: Inspected) {
  const [passed, failed] = [request.number('OkNum'), request.number('FailNum')];
  const all = isSample ? request.number('NumQC') : quantity;
  if (!(passed >= 0 && failed >= 0) || Math.abs(passed + failed - all) > 1e-6)
    refuse('合格与不合格数量之和不正确');
  const passing = partsOf(request.text('OkJson'), '合格', passed);
  const failing = partsOf(request.text('FailJson'), '不合格', failed);
  if (failed && !failing.length) refuse('请编辑不合格明细');
  if (failing.some(({ reasons, handling }) => !reasons || !handling)) refuse('请选择不合格原因和处理结果');
  return { passed, failed, parts: [...passing, ...failing] };
}

/** Whoever takes goods that have failed must be allowed to. */
export const askForReviewers = (request: PageRequest): PageDocument =>
  sheet(request, '选择审批人', reviewers(request, '审批人'));

type Found = Pick<Inspection, 'title' | 'line' | 'date' | 'quantity' | 'passed' | 'failed' | 'parts'>;

/** Keeps what was found. What hasn't failed is to be stocked in: this gives the application for it. */
export function record(request: PageRequest, found: Found[]): StockInApplication | undefined {
  const { inspections, managers, user } = request.company;
  const chosen = request.text('reviewers').split(',');
  for (const { title, line, date, quantity, passed, failed, parts } of found) {
    const id = inspections.length + 1;
    inspections.push({
      id,
      code: inspectionCode(date, id),
      title,
      product: line.line.product,
      line,
      inspector: user,
      date,
      quantity,
      passed,
      failed,
      parts,
      ...(takenAsItIs(parts) > 0 && {
        approver: managers.find((one) => chosen.includes(String(one.id))),
        approval: '待审批',
      }),
    });
  }
  const good = found
    .map(({ line, quantity, failed }) => ({ line, quantity: round(quantity - failed) }))
    .filter(({ quantity }) => quantity > 0);
  return good.length ? stockIn(request, good) : undefined;
}

/** Asks for goods to be stocked in where they were received. */
export function stockIn({ company }: PageRequest, goods: Pick<Inspected, 'line' | 'quantity'>[]) {
  const warehouse = goods[0]!.line.warehouse ?? company.warehouses[0]!;
  return applyFor(
    company,
    warehouse,
    goods.map(({ line, quantity }) => ({ product: line.line.product, quantity })),
  );
}

export const english = {
  本次质检数量: 'Inspected this time',
  质检率: 'Sampling rate',
  质检结论: 'Conclusion',
  合格与不合格数量之和不正确: 'What passed and failed does not add up to what was inspected',
  明细合计与数量不符: 'The lines do not add up to the quantity',
  该来料已质检: 'These goods have been inspected already',
  抽检数量不正确: 'The sample is not correct',
  请编辑不合格明细: 'Please say what has failed',
  请选择不合格原因和处理结果: 'Please select reasons and a decision for all that failed',
};

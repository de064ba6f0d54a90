/** What must be chosen on a form before some of its fields open. */
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { formFields, formTitle } from './form';

declare global {
  interface FormHooks {
    /** Whether the tools of a task may be seen: "0" when they weren't handed out yet, "2" when it has none. */
    checkProductIsHasUseTools?(position?: number): string | void;
  }
}

const isMissingWarehouse = ({ dbname = '', text }: Field) => ['ck', 'stage'].includes(dbname) && !isSet(text);

const hasNoLocations = ({ dbname, defvalue }: Field) =>
  dbname === 'IsOpenPosition' && !isEmpty(defvalue) && String(defvalue) !== '1';

/** Storage locations belong to a warehouse, and not every warehouse has them. */
export function locationProblem(): string | undefined {
  const fields = formFields();
  if (fields.some(isMissingWarehouse)) return '请先选择仓库';
  return fields.some(hasNoLocations) ? '当前仓库未开启库位' : undefined;
}

function qualityProblem(): string | undefined {
  const fields = window.newApp?.bill?.groups?.[0]?.fields ?? [];
  const tasks = fields.filter(({ dbname, text }) => dbname === 'QCBusiness' && !isEmpty(text));
  return isEmpty(tasks[tasks.length - 1]?.value) ? '请选择质检业务' : undefined;
}

function toolsProblem(position?: number): string | undefined {
  const problems: Record<string, string> = { '0': '用具暂未领用确认', '2': '此任务未分配用具' };
  return problems[String(window.checkProductIsHasUseTools?.(position))];
}

/** Another field of the group with the basic data must hold something, on the pages with these titles. */
const needs =
  (pages: string[], name: string, member: 'value' | 'text', problem: string) => (): string | undefined => {
    if (!pages.some((page) => formTitle() === t(page))) return undefined;
    const groups = window.newApp?.bill?.groups ?? [];
    const fields = groups.filter(({ dbname }) => dbname === 'base').flatMap((group) => group.fields);
    const isMissing = fields.some((field) => field.dbname === name && isEmpty(field[member]));
    return isMissing ? problem : undefined;
  };

const needsSupplier = needs(['预付款添加'], 'Company', 'value', '请先选择供应商');

const checks: Record<string, ((position?: number) => string | undefined) | undefined> = {
  caigouTitle: needsSupplier,
  bidTitle: needsSupplier,
  HtTitle: needs(['预收款添加'], 'Company', 'value', '请先选择客户'),
  zdNum1: needs(['出库确认', '直接出库'], 'ck', 'text', '请先选择仓库'),
  BtnAppointTools: toolsProblem,
  WareHousePositionID: locationProblem,
  SJName: qualityProblem,
};

/** Why a link field can't open yet. */
export const openingProblem = ({ dbname = '' }: Field, position?: number) => checks[dbname]?.(position);

/** What follows when the input of a field has ended. */
import { calculate } from '@/document/expressions';
import { eventName } from '@/document/field-callback';
import { isCountedLine } from '@/document/known-forms';
import { withoutNoise } from '@/document/numbers';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';
import { fieldNamed, fieldsOf } from '@/document/form-fields';

declare global {
  interface FormHooks {
    // Called in this order. The first five take the end of the input over.

    sumData?(field?: Field, position?: number): void;
    inputBxMxCallback?(page: PageRoot, field?: Field): void;
    /** On the page of a counted line. */
    RefreshPdBill?(field: Field): void;
    qtNumChange?(value: Field['value']): void;
    serialNumberchange?(value: Field['value'], position?: number): void;
    NumberCellChange?(field: Field, position?: number): void;
    changeSelectBox?(field: Field, position?: number): void;
  }
}

export function endInput(page: EditorPage, field?: Field, position?: number): void {
  if (window.sumData) return window.sumData(field, position);
  if (window.inputBxMxCallback) return window.inputBxMxCallback(page, field);
  if (field) {
    const { dbname, value } = field;
    if (isCountedLine(page.bill.ui?.title)) return window.RefreshPdBill?.(field);
    if (dbname === 'NumTesting' && window.qtNumChange) return window.qtNumChange(value);
    if (dbname === 'SerialNumber' && window.serialNumberchange) {
      return window.serialNumberchange(value, position);
    }
    window.NumberCellChange?.(field, position);
  }
  if (page.topbar.topbarTitle.includes(t('质检'))) computeFormulas(page.bill.groups);
  if (field && Array.isArray(field.callback) && eventName(field)) window.changeSelectBox?.(field, position);
  return undefined;
}

/**
 * The results of a quality check follow from what was counted. A formula without a result leaves its field alone. While
 * someone types, only those follow whose formulas name what has changed.
 */
export function computeFormulas(groups?: Group[], changed?: string): void {
  const fields = fieldsOf(groups);
  const valueOf = (name: string) => {
    const operand = fieldNamed(fields, name);
    return operand && (operand.value || operand.defvalue || 0);
  };
  for (const field of fields) {
    if (!field.formula || (changed && !namesIn(field.formula).includes(changed))) continue;
    const result = calculate(field.formula.replace('%', ''), valueOf);
    if (result !== undefined && Number(field.value) !== result) field.value = withoutNoise(result);
  }
}

const namesIn = (formula: string): string[] => formula.match(/\w+/g) ?? [];

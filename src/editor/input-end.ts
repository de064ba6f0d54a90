/** What follows when the input of a field has ended. */
import { toRaw } from 'vue';
import { calculate } from '@/document/expressions';
import { eventName } from '@/document/field-callback';
import { fieldNamed, fieldsOf, heldBy } from '@/document/form-fields';
import { readNumber, withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { InputControl } from '@/fields/input-control';
import { findPresent } from '@/fields/present-fields';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

declare global {
  interface FormHooks {
    // Called in this order. The first four take the end of the input over.

    sumData?(field?: Field, position?: number): void;
    inputBxMxCallback?(page: PageRoot, field?: Field): void;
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
    const isChanged = !isOnlyTouched(field);
    const { qtNumChange, serialNumberchange } = window;
    if (dbname === 'NumTesting' && qtNumChange) return isChanged ? qtNumChange(value) : undefined;
    if (dbname === 'SerialNumber' && serialNumberchange) {
      return isChanged ? serialNumberchange(value, position) : undefined;
    }
    if (isChanged) window.NumberCellChange?.(field, position);
  }
  if (page.topbar.topbarTitle.includes(t('质检'))) computeFormulas(page.bill.groups);
  if (field && Array.isArray(field.callback) && eventName(field)) window.changeSelectBox?.(field, position);
  return undefined;
}

/** Whether an input was left as it was found. What was entered for a quantity stays until that changes. */
export function isOnlyTouched(field: Field): boolean {
  const control = findPresent(({ datas }) => toRaw(datas) === toRaw(field)) as InputControl | undefined;
  const before = control?.beforeValue;
  return !isEmpty(before) && readNumber(before) === readNumber(field.value);
}

/**
 * The results of a quality check follow from what was counted. A formula without a result leaves its field alone. While
 * someone types, only those follow whose formulas name what has changed.
 */
export function computeFormulas(groups?: Group[], changed?: string): void {
  const fields = fieldsOf(groups);
  const valueOf = (name: string) => {
    const operand = fieldNamed(fields, name);
    return operand && (heldBy(operand) || 0);
  };
  for (const field of fields) {
    if (!field.formula || (changed && !namesIn(field.formula).includes(changed))) continue;
    const result = calculate(field.formula.replace('%', ''), valueOf);
    const isNew = isEmpty(field.value) || Number(field.value) !== result;
    if (result !== undefined && isNew) field.value = withoutNoise(result);
  }
}

/** The names in a formula, also those of its functions. */
export const namesIn = (formula: string): string[] => formula.match(/\w+/g) ?? [];

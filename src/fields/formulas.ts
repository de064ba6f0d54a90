/** Formulas of the server that compute one field of a form from others. */
import { nextTick, toRaw, watch } from 'vue';
import { calculate } from '@/document/expressions';
import type { Field } from '@/shell/page-document';
import { formField, formFields } from './form';

/** A field's name as references write it: "@name", or "@@name" for "@name", as users' own fields are called. */
const nameOf = (reference: string) => reference.replace(/^@/, '');

const namesIn = (formula: string) => (formula.match(/@{1,2}\w+/g) ?? []).map(nameOf);

/** A field's value to compute with; "12" and "12.00" are the same. Nothing when the form has no such field. */
function valueOf(field: Field | undefined): number | string | undefined {
  const value = field && (field.value ?? '');
  return Number.isNaN(Number(value)) ? value : Number(value);
}

const operand = (name: string) => valueOf(formField(name));

/** The result with the present values; nothing when there is no finite one. */
export const formulaResult = (formula: string) => calculate(formula, operand);

export interface FormulaListener {
  /** Another field of the form has changed. */
  live(result: number | undefined): void;
  /** The one field that the formula waits for has changed. */
  triggered(result: number | undefined): void;
}

/** Formulas that depend on each other settle within a few results, or never. */
const ENOUGH = 20;

/**
 * Computes a field's formula again as its form changes, as long as the component lives; and at once where the field holds
 * no result yet, or an answer of the server has just changed its form. What was typed over a result stands until then.
 */
export function followFormula(field: Field, listener: FormulaListener, isRenewed: boolean): void {
  const { formula, formulatiggerdbnames: trigger, value } = field;
  if (!formula) return;
  let results = 0;
  const tell = (kind: keyof FormulaListener) => {
    if (results === 0) void nextTick(() => (results = 0));
    if (results++ < ENOUGH) listener[kind](formulaResult(formula));
  };

  if (trigger) {
    const names = namesIn(formula);
    const isComputable = () => names.length > 0 && names.every((name) => formField(name));
    watch(
      () => operand(nameOf(trigger)),
      () => isComputable() && tell('triggered'),
    );
  } else {
    const isOther = (one: Field) => toRaw(one) !== toRaw(field);
    watch(
      () => formFields().filter(isOther).map(valueOf).join('\n'),
      () => tell('live'),
      { immediate: isRenewed || !Number(value) },
    );
  }
}

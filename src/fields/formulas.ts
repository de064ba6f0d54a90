/** Formulas of the server that compute one field of a form from others. */
import { nextTick, watch } from 'vue';
import { calculate } from '@/document/expressions';
import type { Field } from '@/shell/page-document';
import { formField } from './form';

/** A field's name as references write it: "@name", or "@@name" for "@name", as users' own fields are called. */
const nameOf = (reference: string) => reference.replace(/^@/, '');

const namesIn = (formula: string) => (formula.match(/@{1,2}\w+/g) ?? []).map(nameOf);

/** A field's value to compute with; "12" and "12.00" are the same. Nothing when the form has no such field. */
function operand(name: string): number | string | undefined {
  const field = formField(name);
  const value = field && (field.value ?? '');
  return Number.isNaN(Number(value)) ? value : Number(value);
}

/** The result with the present values; nothing when there is no finite one. */
export const formulaResult = (formula: string) => calculate(formula, operand);

export interface FormulaListener {
  /** One of the fields that the formula names has changed. */
  live(result: number | undefined): void;
  /** The one field that the formula waits for has changed. */
  triggered(result: number | undefined): void;
}

/** Formulas that depend on each other settle within a few results, or never. */
const ENOUGH = 20;

/**
 * Computes a field's formula again at each change that concerns it, as long as the component lives; and at once where
 * the field holds no result yet, or an answer of the server has just changed its form.
 */
export function followFormula(
  { formula, formulatiggerdbnames: trigger, value }: Field,
  listener: FormulaListener,
  isRenewed: boolean,
): void {
  if (!formula) return;
  const names = namesIn(formula);
  let results = 0;
  const tell = (kind: keyof FormulaListener) => {
    if (results === 0) void nextTick(() => (results = 0));
    if (results++ < ENOUGH) listener[kind](formulaResult(formula));
  };

  if (trigger) {
    const isComputable = () => names.length > 0 && names.every((name) => formField(name));
    watch(
      () => operand(nameOf(trigger)),
      () => isComputable() && tell('triggered'),
    );
  } else {
    watch(
      names.map((name) => () => operand(name)),
      () => tell('live'),
      { immediate: isRenewed || !Number(value) },
    );
  }
}

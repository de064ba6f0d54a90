/** On the page of one line, the formula of a unit's attributes gives a quantity. */
import { calculate } from '@/document/expressions';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { tryLiteral } from '@/shell/literals';
import type { Field } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

declare global {
  interface FormHooks {
    /** Writes the result of the formula. */
    FormatNumber?(value: string, places?: number): Field['value'];
  }
}

/** Whatever is missing leaves the fields as they are. */
export function computeUnit({ bill, qvml }: EditorPage): void {
  const fields = fieldsOf(bill.groups);
  const unit = fieldNamed(fields, 'commUnitAttr');
  const attributes = tryLiteral<{ vformula?: object }>(unit?.defvalue)?.vformula ?? {};
  let target: Field | undefined;
  for (const name of Object.keys(attributes)) {
    target = fieldNamed(fields, `formula_${name}`);
    if (!target || target.formula) break;
  }
  if (!target?.formula) return;
  const result = calculate(target.formula, (name) => {
    const value = /^[a-z0-9_]+$/.test(name) ? fieldNamed(fields, name)?.value : undefined;
    return isEmpty(value) ? undefined : value;
  });
  if (result === undefined) return;
  const number = withoutNoise(result);
  const { numberbit } = qvml.header;
  // Where the document has no decimal places, all of them stay.
  const written = isEmpty(numberbit) ? undefined : window.FormatNumber?.(String(number), numberbit);
  target.value = target.defvalue = written ?? number;
}

/** The switches of a claim for expenses: a cost of several periods or departments has none of its own. */
import { fieldNamed } from '@/document/form-fields';
import type { Field } from '@/shell/page-document';
import { formFields } from './form';

/** Each switch, with the field that it locks. That one stands in a composite field named after the switch. */
export const costSwitches: Record<string, string | undefined> = {
  IsMultiplePeriods: 'FeeDate',
  IsMultiDepartment: 'Department',
};

export function lockCost({ dbname = '', value }: Field): void {
  const isLocked = value === '1';
  const display = isLocked ? 'readonly' : 'editable';
  for (const frame of formFields().filter((field) => field.dbname === `${dbname}_Html`)) {
    const cost = fieldNamed(frame.children, costSwitches[dbname]);
    frame.display = display;
    if (!cost) continue;
    Object.assign(cost, { display, notnull: !isLocked });
    // An empty value would leave its text to be posted.
    if (isLocked) cost.value = cost.defvalue = cost.text = '';
  }
}

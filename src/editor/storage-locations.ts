/** The storage locations of lines belong to the warehouse that is chosen for all of them. */
import { toRaw } from 'vue';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { rowKeys } from '@/document/row-key';
import { formerValue } from '@/fields/former-values';
import type { EditorPage } from './editor-page';

const LOCATION = 'WareHousePositionID';

/** The field for the warehouse of the form. */
export const WAREHOUSE = 'ck';

/** A warehouse has been chosen. If it is another one, the lines let go of their locations. */
export function leaveLocations({ bill, details }: EditorPage): void {
  const warehouse = lastNamed(fieldsOf(bill.groups), WAREHOUSE);
  if (warehouse && String(formerValue(warehouse)?.value) === String(warehouse.value)) return;
  for (const row of rowKeys(toRaw(details.rows))) details.set(row, LOCATION, '');
  for (const field of details.cards.flatMap((card) => card.details))
    if (field.dbname === LOCATION) showValue(field, '');
}

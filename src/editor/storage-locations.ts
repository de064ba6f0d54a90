/** The storage locations of lines belong to the warehouse that is chosen for all of them. */
import { toRaw } from 'vue';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { showValue } from '@/document/line-formulas';
import { rowKeys } from '@/document/row-key';
import { formerValue } from '@/fields/former-values';
import type { EditorPage } from './editor-page';

const LOCATION = 'WareHousePositionID';

/** The name of the field for the warehouse of the form. */
export const WAREHOUSE = 'ck';

export const warehouseOf = ({ bill }: EditorPage) => lastNamed(fieldsOf(bill.groups), WAREHOUSE);

/** A warehouse has been chosen. If it is another one, the lines let go of their locations. */
export function leaveLocations(page: EditorPage): void {
  const { details } = page;
  const warehouse = warehouseOf(page);
  if (warehouse && String(formerValue(warehouse)?.value) === String(warehouse.value)) return;
  for (const row of rowKeys(toRaw(details.rows))) details.set(row, LOCATION, '');
  for (const field of details.cards.flatMap((card) => card.details))
    if (field.dbname === LOCATION) showValue(field, '');
}

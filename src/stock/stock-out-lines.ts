/** Lines of goods that go out: what is entered on their cards, and what follows from it. */
import { isEmpty } from '@/document/values';
import { plainCell } from '@/document/cells';
import { type DetailList, shownList } from '@/document/detail-list';
import { formulaCall, writeCells, writeEntry } from '@/document/line-formulas';
import { withoutNoise, withoutThousands } from '@/document/numbers';
import { scanPlaces } from '@/editor/scan-quantity';
import type { QuantityRecord } from '@/fields/quantity-control';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { tellOfLine, unitHooks } from './unit-cells';

/** A quantity in the other unit of its product. */
export const assistQuantity = (quantity: unknown, ratio: unknown) =>
  scanPlaces(withoutNoise(Number(withoutThousands(quantity)) * Number(withoutThousands(ratio))));

const QUANTITY = 'num1';

/** Products with another unit have a quantity in that, too. */
function followQuantity(list: DetailList, position: number, typedInto: Field): void {
  const card = list.cards[position];
  const line = card && list.line(card);
  const ratio = plainCell(line?.get('bl'));
  if (!line || isEmpty(ratio) || isEmpty(plainCell(line.get('assistunitname')))) return;
  const assistnum = assistQuantity(plainCell(line.get(QUANTITY)), ratio);
  writeCells(line, card!, { assistnum }, typedInto);
}

export const stockOutLines: typeof unitHooks & Pick<FormHooks, 'changeCallback' | 'handleFieldFormul'> = {
  ...unitHooks,

  handleFieldFormul(field: QuantityRecord, position = -1) {
    writeEntry(field, position);
    const column = formulaCall(field)?.column ?? field.dbname;
    // What was typed since the quantity changed stands.
    if (column === QUANTITY && !field.isKnown)
      followQuantity(shownList(window.newApp ?? {}), position, field);
  },

  changeCallback: (cell, position) => tellOfLine(cell, position),

  updateMxCallData(values, script, position, list = shownList(window.newApp ?? {})) {
    unitHooks.updateMxCallData(values, script, position, list);
    const card = list.cards[position];
    if (!card) return;
    for (const cell of card.details.filter(({ dbname }) => dbname?.toLowerCase() === 'zdnum1')) {
      cell.text = Number(cell.value) ? t('已指定') + cell.value : '';
    }
    const names = values?.map(({ celldbname }) => celldbname?.toLowerCase()) ?? [];
    if (names.includes(QUANTITY) && !names.includes('assistnum')) followQuantity(list, position, {});
  },
};

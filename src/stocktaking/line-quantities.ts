/** A counted line on a page of its own: while one quantity is entered, the others follow. */
import { toRaw } from 'vue';
import { serialNumberSet } from '@/document/card-writer';
import { cellContent } from '@/document/cells';
import { fieldNamed, fieldsOf, heldBy } from '@/document/form-fields';
import { type Cells, showValue } from '@/document/line-formulas';
import { isEmpty } from '@/document/values';
import { form } from '@/editor/editor-script';
import type { Cell, Field, Group } from '@/shell/page-document';
import {
  assistQuantities,
  batchDisplay,
  countType,
  differenceText,
  isFloating,
  isNumber,
  numberOf,
  quantityText,
} from './count-quantities';
import { noteBatch, switchBatch } from './surplus-batch';

const isBase = ({ dbname }: Group) => Boolean(dbname?.includes('base'));
const lineFields = () => fieldsOf((form().bill.groups ?? []).filter(isBase));
const lineField = (name: string) => fieldNamed(lineFields(), name);

/**
 * An entry in another field than these four sets nothing in motion: takeQuantity leaves at once.
 */
const entered = ['num2', 'ConfirmAssistNum', 'BookAssistNum', 'AssistNum'];

/** What follows from the quantity that was entered. */
function followers(typed: string, value: Cell): { cells: Cells; display?: string } {
  // Nothing is written here: the cells go back to takeQuantity under the names of their fields. A
  // num1 that isn't a number is replaced by the text of zero.
  const given = lineField('num1')?.value;
  const book = numberOf(given);
  const num1 = isNumber(given) ? given : quantityText(0);
  if (isEmpty(cellContent(lineField('AssistUnit')?.value).value)) {
    // Without an assist unit there is nothing to convert. 12 counted of 10 gives a num3 of 2.00,
    // while an emptied num2 empties num3, too.
    if (typed !== 'num2') return { cells: { num1 } };
    const num3 = isNumber(value) ? differenceText(numberOf(value), book) : '';
    return { cells: { num1, num3 }, display: 'readonly' };
  }
  // With a ubl of 1 and an abl of 12, a num1 of 24 makes 2.00 in the assist unit.
  const [ubl, abl] = ['ubl', 'abl'].map((name) => numberOf(heldBy(lineField(name)))) as [number, number];
  const ratio = { ubl, abl, isFloating: isFloating(heldBy(lineField('IsOpenAssistUnitConversion'))) };
  const quantity = numberOf(value);
  if (typed === 'num2') {
    const isSurplus = quantity > book;
    const cells = { num1, num3: differenceText(quantity, book), ...assistQuantities(book, quantity, ratio) };
    // With a floating ratio, 20 of 24 locks ConfirmAssistNum if countType() is '1'; a surplus
    // leaves it open.
    const isLocked = ratio.isFloating && !isSurplus && countType() === '1';
    return { cells, display: isLocked ? 'readonly' : 'editable' };
  }
  // The book quantity is passed twice because only BookAssistNum is taken from the result.
  const { BookAssistNum } = assistQuantities(book, book, ratio);
  if (typed !== 'ConfirmAssistNum') return { cells: { num1, BookAssistNum }, display: 'editable' };
  const AssistNum = differenceText(quantity, numberOf(BookAssistNum));
  const cells: Cells = { num1, BookAssistNum, AssistNum };
  const isEven = quantity === numberOf(BookAssistNum);
  if (!ratio.isFloating && ubl) {
    // 3.00 in the assist unit is 3 * 12 / 1 = 36.00, which is 12.00 more than 24. A ubl of zero
    // never gets here, so nothing is divided by it.
    const counted = (quantity * abl) / ubl;
    Object.assign(cells, { num2: quantityText(counted), num3: differenceText(counted, book) });
  } else if (ratio.isFloating && isEven) {
    // A floating ratio gives no num2, except where the assist quantity equals that of the books:
    // then the whole book quantity was counted. Otherwise both cells are left out, and the fields
    // keep what they hold.
    Object.assign(cells, { num2: quantityText(book), num3: quantityText(0) });
  }
  return { cells, display: ratio.isFloating && isEven ? 'readonly' : 'editable' };
}

/** Which fields a difference opens: a surplus may have a batch and serial numbers of its own. */
export function showStates(): void {
  const difference = lineField('num3')?.value;
  const batch = lineField('ph');
  if (batch) {
    const display = batchDisplay(lineField('IsNoKu')?.value, difference);
    // Of a line that is opened with a surplus, only the form knows the other one.
    noteBatch(toRaw(batch), display === 'editable' ? '' : batch.value, display);
    switchBatch(toRaw(batch), batch, display);
  }
  // Serial numbers stay only with a surplus. Without one, value, defvalue and text are all
  // emptied.
  const serials = lineField('pyxlh');
  if (!serials || numberOf(difference) > 0) return;
  serials.value = serials.defvalue = serialNumberSet('');
  serials.text = '';
}

export function takeQuantity(typed: Field): void {
  const { dbname = '' } = typed;
  if (!entered.includes(dbname)) return;
  // All cells are worked out before the first field is written, so the order of the fields doesn't
  // matter.
  const { cells, display } = followers(dbname, typed.value);
  for (const field of lineFields()) {
    const { dbname: name = '' } = field;
    // What was counted also concerns further differences and batches, whose names hold those of the first.
    const cell = cells[dbname === 'num2' && name.includes('num3') ? 'num3' : name];
    // The typed field keeps what the user wrote, and a field without a cell keeps its value.
    if (name !== dbname && cell !== undefined) showValue(field, cell);
    if (name === 'ConfirmAssistNum' && display) field.display = display;
    if (dbname === 'num2' && name.includes('ph')) {
      field.display = numberOf(cells.num3) > 0 ? 'editable' : 'readonly';
    }
  }
  // This comes last, since it reads the num3 that the loop has just written.
  showStates();
}

/** A choice, such as another unit, has brought other values. */
export function takeValues(groups: Group[]): void {
  // If the answer has several base groups, the last one counts.
  const renewed = fieldsOf(groups.filter(isBase).slice(-1));
  for (const field of lineFields()) {
    const made = fieldNamed(renewed, field.dbname);
    if (made) showValue(field, heldBy(made));
  }
  // By now the new ratio is in its fields. With 24 counted, an abl of 6 instead of 12 turns 2.00
  // into 4.00.
  const counted = lineField('num2');
  if (counted) takeQuantity(counted);
}

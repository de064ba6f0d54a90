/**
 * Forms for a list that the server has made. A cell goes back to it as it came, unless the user has changed its field: so
 * nothing is lost that the field doesn't hold.
 */
import { nextTick, toRaw } from 'vue';
import { cellContent } from '@/document/cells';
import { type CardCell, type FieldCard, fieldCard, showCell } from '@/document/field-cards';
import { optionOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { RowsForm } from './rows-form';

/** What the fields began with. */
const held = new WeakMap<object, Field['value']>();

/** Labels come in a plain span. */
const SPAN = /<span>([^]*?)<\/span>/;

function contentOf(cell: Cell): Pick<Field, 'value' | 'source'> {
  if (typeof cell === 'string' && cell.includes('</span>')) return { value: SPAN.exec(cell)?.[1] ?? '' };
  const { value, source } = cellContent(cell);
  return { value: value as Field['value'], source };
}

function lineCard(list: ListView, row: Cell[]): FieldCard {
  const card = fieldCard(list, row);
  for (const cell of card) {
    const { value, source = cell.source } = contentOf(row[cell.index!]);
    const text = optionOf(source, value)?.n ?? value;
    Object.assign(showCell(cell, true), { value, defvalue: value, source, text });
    held.set(cell, value);
  }
  return card;
}

const isNumber = (cell: CardCell, value: unknown) =>
  Bill.isSupportFormatNumber(cell) && !isEmpty(value) && !Number.isNaN(Number(value));

/** Writes a field into its row, if the user has changed it. */
function writeCell(row: Cell[] | undefined, cell: CardCell): void {
  const { index, value } = cell;
  const before = held.get(toRaw(cell));
  // Fields write numbers with their decimals.
  const read = isNumber(cell, value) && isNumber(cell, before) ? Number : (one: unknown) => String(one ?? '');
  if (!row || index === undefined || read(value) === read(before)) return;
  row[index] = isNumber(cell, value) ? Number(value) : value;
  held.set(toRaw(cell), value);
}

/** Some fields write 0 where the cell holds nothing, as soon as they are drawn. That isn't the user's. */
function holdNothing(cell: CardCell): void {
  if (isEmpty(held.get(toRaw(cell))) && isNumber(cell, cell.value)) held.set(toRaw(cell), cell.value);
}

export abstract class LineForm extends RowsForm {
  override readonly fieldsTellServer = true;

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    // The tools are commands of the server.
    this.topbar.privateBtnEvent = false;
  }
  override dealPageData(list: ListView) {
    super.dealPageData(list);
    void nextTick(() => this.billList.flat().forEach(holdNothing));
  }
  protected override cardOf(list: ListView, row: Cell[]): FieldCard {
    return lineCard(list, row);
  }
  /** What the user has changed on a card goes into its row. */
  protected write(card: FieldCard, cells = card) {
    const row = this.rowOf(card);
    for (const cell of cells) writeCell(row, cell);
  }
}

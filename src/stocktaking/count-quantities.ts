/** What follows from a counted quantity: how far it is from the books, also in the assist unit, and what can be edited. */
import { cellContent } from '@/document/cells';
import { serialNumberSet } from '@/document/card-writer';
import type { DetailList } from '@/document/detail-list';
import type { CardField, DetailCard, DetailLine } from '@/document/detail-rows';
import { fieldNamed, lastNamed } from '@/document/form-fields';
import { type Cells, writeCells } from '@/document/line-formulas';
import { decimalText, fixedDecimals, withoutNoise, withoutThousands } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Cell, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { switchBatch } from './surplus-batch';

/** "1" counts what there is of each product, "2" each of its batches and pieces. */
export function countType(): string {
  const bill = window.newApp?.bill ?? windowDocument()?.body.bill;
  const sort = fieldNamed(bill?.groups?.find(({ dbname }) => dbname === 'base')?.fields, 'sort1');
  return String((isEmpty(sort?.value) ? sort?.defvalue : sort?.value) ?? '');
}

export const isNumber = (value: unknown) =>
  String(value ?? '').trim() !== '' && !Number.isNaN(Number(withoutThousands(value)));

/** Nothing, or what is no number, counts as 0. */
export const numberOf = (value: unknown) => (isNumber(value) ? Number(withoutThousands(value)) : 0);

/** A quantity with the decimals of the page, if that has any. What is no number is left empty. */
export function quantityText(quantity: number): string {
  const places = Number(windowDocument()?.header.numberbit);
  if (Number.isNaN(quantity)) return '';
  return places ? fixedDecimals(quantity, places) : decimalText(withoutNoise(quantity));
}

/** How far a quantity is from the books. Where the page has no decimals, those of the more precise of the two count. */
export function differenceText(quantity: number, book: number): string {
  const difference = quantity - book;
  if (Number.isNaN(difference)) return '';
  const [one, other] = [quantity, book].map((number) => Bill.getDotNum(withoutNoise(number)));
  return fixedDecimals(difference, Number(windowDocument()?.header.numberbit) || Math.max(one!, other!));
}

/** How a quantity reads in the assist unit: `abl` pieces are `ubl` units. */
export interface Ratio {
  ubl: number;
  abl: number;
  /** Each line may have a ratio of its own: of a shortage nobody knows how many assist units it makes. */
  isFloating: boolean;
}

export const isFloating = (mode: unknown) => String(mode) === '1';

/** The quantities in the assist unit. Without a ratio they stay as they are. */
export function assistQuantities(book: number, counted: number, { ubl, abl, isFloating }: Ratio): Cells {
  if (abl === 0) return {};
  const [BookAssistNum, ConfirmAssistNum] = [book, counted].map((one) => quantityText((one * ubl) / abl));
  if (isFloating && counted < book) return { BookAssistNum, ConfirmAssistNum: '', AssistNum: '' };
  const AssistNum = differenceText(Number(ConfirmAssistNum || NaN), Number(BookAssistNum || NaN));
  return { BookAssistNum, ConfirmAssistNum, AssistNum };
}

/** Products that have been stocked in keep their batch, unless a surplus of them is booked as one. */
export const batchDisplay = (withoutRecords: Cell, difference: unknown) =>
  String(withoutRecords) !== '0' || (countType() === '1' && numberOf(difference) > 0)
    ? 'editable'
    : 'readonly';

/** The same for a line, given its cells. The server may have left the difference as it was. */
export function batchOfLine(cell: (name: string) => Cell): string {
  const counted = cell('num2');
  const difference = isNumber(counted) ? numberOf(counted) - numberOf(cell('num1')) : cell('num3');
  return batchDisplay(cell('IsNoKu'), difference);
}

export const isSerials = ({ title }: Field) => title === t('序列号');

/** The field in which a card is counted. */
export const countedField = ({ details }: DetailCard): CardField | undefined => lastNamed(details, 'num2');

export const isCounted = (card: DetailCard) => isNumber(countedField(card)?.value);

/** Writes a counted quantity into the row and its card, with all that follows from it. An empty one is none. */
export function writeCount(list: DetailList, card: DetailCard, counted: Cell, typedInto: Field = {}): void {
  const line = list.line(card);
  if (!line) return;
  const book = numberOf(line.get('num1'));
  const quantity = isNumber(counted) ? numberOf(counted) : book;
  const difference = quantity - book;
  const cells: Cells = { num1: quantityText(book), num2: counted, num3: differenceText(quantity, book) };
  if (!isEmpty(cellContent(line.get('AssistUnit')).value)) {
    const mode = fieldNamed(list.list?.headers, 'IsOpenAssistUnitConversion')?.defvalue;
    const [ubl, abl] = ['ubl', 'abl'].map((name) => Number(withoutThousands(line.get(name)))) as [
      number,
      number,
    ];
    const ratio = { ubl, abl, isFloating: isFloating(mode) };
    const none = { ConfirmAssistNum: '', AssistNum: '' };
    Object.assign(cells, isNumber(counted) ? assistQuantities(book, quantity, ratio) : none);
  }
  writeCells(line, card, cells, typedInto);
  // Serial numbers are entered for a surplus.
  if (isNumber(counted) && difference <= 0) {
    for (const field of card.details.filter(isSerials)) field.value = field.text = '';
    line.set('pyxlh', serialNumberSet(''));
  }
  settleBatch(line, card);
}

/** What was counted may have made a surplus or ended it: the batch follows. */
export function settleBatch(line: DetailLine, card: DetailCard): void {
  const batch = fieldNamed(card.details, 'ph');
  if (!batch) return;
  const display = batchOfLine((name) => line.get(name));
  switchBatch(card.rowKey, batch, display);
  line.set('ph', batch.value);
}

/** The server has written other books into a line that is counted: the difference, and what that opens, follow. */
export function followBooks(line: DetailLine, card: DetailCard): void {
  const num3 = differenceText(Number(withoutThousands(line.get('num2'))), numberOf(line.get('num1')));
  if (quantityText(numberOf(line.get('num3'))) !== num3) writeCells(line, card, { num3 }, {});
  settleBatch(line, card);
}

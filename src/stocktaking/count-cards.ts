/** The cards of a count: what the books say of a line is read, what is found there is entered. */
import { cellContent, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { withoutThousands } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { CardBuilder } from '@/editor/card-builder';
import { t } from '@/shell/language';
import { tryLiteral } from '@/shell/literals';
import type { Cell } from '@/shell/page-document';
import { batchOfLine, countType, isNumber, isSerials, numberOf, quantityText } from './count-quantities';
import { noteBatch, switchBatch } from './surplus-batch';

/** The columns that say what a product is; the server may leave their titles to the client. */
export const labels: Record<string, string | undefined> = { order1: '编号', type1: '型号' };

const quantity = (cell: Cell) => (isNumber(cell) ? quantityText(numberOf(cell)) : cell);

/** Serial numbers, joined by ",": a row may hold them as a set, which may be the value of its cell or the whole cell. */
export function serialNumbers(cell: Cell): string {
  const text = String(cell ?? '').replace(/^__json:/, '');
  if (!text.startsWith('{')) return text;
  const { SerialNumbers, fieldvalue } = tryLiteral<{ SerialNumbers?: string; fieldvalue?: Cell }>(text) ?? {};
  return SerialNumbers ?? serialNumbers(fieldvalue);
}

/** Puts a field among the lines that are read. All of them are shown, whatever their column says of that. */
export function showLine({ infos }: DetailCard, field: CardField, value: unknown = field.text): void {
  field.value = field.text = value as CardField['value'];
  field.visible = true;
  infos.pInfos.push(field);
}

export class CountCards extends CardBuilder {
  /** All quantities are columns like others: none has a place of its own. */
  protected override quantities = [];
  /** The line joins the count now. */
  isNew = false;

  protected override place(card: DetailCard, field: CardField, row: Cell[], place: number): void {
    field.display = this.displayOf(field, place);
    const cell = (name: string) => plainCell(this.columns.cell(row, name));
    const show = (value?: unknown) => showLine(card, field, value);
    const { dbname = '', title } = field;
    const isUnknown = String(cell('IsNoKu')) !== '0';
    if (labels[dbname]) {
      field.title ||= t(labels[dbname]);
      return show();
    }
    if (dbname === 'unit' && (this.isNew || !isUnknown)) return show();
    if (dbname === 'num1') return show(quantityText(numberOf(cell('num1'))));
    if (title === t('仓库')) {
      const place = cell('ku');
      const name = isNumber(place) ? cell('kuname') : cellContent(place).text;
      return show(name ?? '');
    }
    if (dbname === 'WareHousePositionID') {
      field.display = String(cell('IsNoKu')) === '1' ? 'editable' : 'readonly';
      return void card.details.push(field);
    }
    if (field.display === 'readonly') {
      return show(dbname === 'num3' ? quantity(cell('num3')) : choiceOf(field));
    }
    if (field.display !== 'editable') return undefined;
    if (dbname === 'num2')
      field.value = field.text = quantity(withoutThousands(cell('num2'))) as CardField['value'];
    else if (dbname === 'ph') {
      const display = batchOfLine(cell);
      // A surplus that was saved came with its own batch, a product that joins with that of the books.
      const isOwn = display === 'editable' && !this.isNew;
      if (!isUnknown) noteBatch(card.rowKey, isOwn ? '' : field.value, display);
      switchBatch(card.rowKey, field, display);
    } else if (isSerials(field)) {
      field.value = field.text = serialNumbers(cell(dbname));
      if (countType() !== '1') field.display = 'readonly';
    } else field.text = choiceOf(field);
    return void card.details.push(field);
  }
}

/** A choice shows the name of its option, and goes on holding the option's value. */
export const choiceOf = ({ value, text, source }: CardField) =>
  source?.options?.find(({ v }) => !isEmpty(value) && String(v) === String(value))?.n ?? text;

/**
 * Keeps the numbers of a line right on pages of two kinds: the form, whose cards show the lines, and the page on which one
 * line is edited.
 */
import { cellContent } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { type Cells, type FormulaCall, writeCells } from '@/document/line-formulas';
import type { Results } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { form } from '@/editor/editor-script';
import { type LineKind, LineCalculation, type Numbers } from '@/editor/line-calculation';
import type { Cell } from '@/shell/page-document';

export interface MatrixKind extends LineKind {
  /** What counts of a row. While one of these columns can't be read, a change on its card leaves the line alone. */
  row: readonly string[];
  /** By the changed columns, those that the row takes. */
  rowTakes: Record<string, readonly string[]>;
  /** Changes that the row takes also where their events don't say that the line stands on the form. */
  always?: readonly string[];
}

export class PriceMatrix extends LineCalculation {
  /** What was changed last, and the position of its card. Fields outside the cards have none. */
  private changed: CardField = {};
  private position: number | undefined;

  constructor(protected override readonly kind: MatrixKind) {
    super(kind);
  }

  changeAt(field: CardField, position?: number): void {
    this.changed = field;
    this.position = position;
    this.change(field);
  }

  /** The card of the line that was changed last, on forms with several lines. */
  get card(): DetailCard | undefined {
    return form().details.lineAt(this.position)?.card;
  }

  /** The number by which the server knows the line that was changed last, or that of the card at a position. */
  lineId(position = this.position): Cell {
    const id = form().details.lineAt(position)?.line.get('id');
    return id ?? fieldNamed(fieldsOf(form().bill.groups), 'id')?.value ?? '';
  }

  protected override numbersNow(call: FormulaCall): Numbers | undefined {
    const numbers = super.numbersNow(call);
    if (!numbers) return undefined;
    // There may be no row to take what follows.
    if (!form().details.rows.length) return this.rowColumns(call) ? undefined : numbers;
    const { card, line } = form().details.lineAt(this.position) ?? {};
    if (!card || !line) return undefined;
    for (const column of this.kind.row) {
      const cell = line.get(column);
      if (cell === undefined) continue;
      // What is typed on the card reaches the row later. An input that was emptied holds again what it did, once it is left.
      const entry = fieldNamed([card.infos.pNum, ...card.details], column);
      const isChanged = column === call.column;
      const { value } = cellContent(entry && (isChanged || !isEmpty(entry.value)) ? entry.value : cell);
      const number = readNumber(value as string);
      // Anything else counts as 0 while it is empty. But without its discount, a line would be free.
      const isNeeded = isChanged || column === 'discount';
      if ((isNeeded && isEmpty(value)) || Number.isNaN(number)) return undefined;
      numbers.set(column, number);
    }
    return numbers;
  }

  /** Whether a row of the form takes what follows from a change. */
  isInRow({ column, isOnForm }: FormulaCall): boolean {
    return Boolean(form().details.list && (isOnForm || this.kind.always?.includes(column)));
  }

  /** What a row of the form takes of a change, if it takes anything. */
  private rowColumns(call: FormulaCall): readonly string[] | undefined {
    return this.isInRow(call) ? this.kind.rowTakes[call.column] : undefined;
  }

  protected override write(results: Results, numbers: Numbers, call: FormulaCall): void {
    const { card, line } = form().details.lineAt(this.position) ?? {};
    const columns = this.rowColumns(call);
    if (card && line && columns) {
      const cells: Cells = {};
      for (const column of columns) cells[column] = results[column] ?? numbers.get(column);
      writeCells(line, card, cells, this.changed);
    }
    super.write(results, numbers, call);
  }
}

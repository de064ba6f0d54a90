/** Keeps the numbers of a line right while the user types on its card. */
import { cellContent } from '@/document/cells';
import { shownList } from '@/document/detail-list';
import { type Cells, type FormulaCall, formulaCall, writeCells } from '@/document/line-formulas';
import { follow, type Rules } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { QuantityRecord } from '@/fields/quantity-control';
import type { Cell } from '@/shell/page-document';

export type CellOf = (column: string) => Cell;

export interface LineChange extends FormulaCall {
  value: Cell;
}

export interface CardKind {
  rules: Rules;
  /** While one of these columns holds no number, a change leaves the line alone. */
  needs?: readonly string[];
  /** A column that comes into its row when its input is left, and not before. */
  waits?: string;
  /**
   * What a table can't tell: cells that change beside those that follow, and other numbers for the formulas to start
   * from. A failure to read the server's tables leaves what was typed alone.
   */
  prepare?(change: LineChange, cell: CellOf): { cells?: Cells; numbers?: Record<string, number> } | undefined;
}

/** The cells that follow from a change. */
export function cellsAfter({ rules, prepare }: CardKind, cell: CellOf, change: LineChange): Cells {
  const { column, value, places = Bill.dot.money ?? 2 } = change;
  const read: CellOf = (name) => (name === column ? value : cell(name));
  const { cells, numbers = {} } = prepare?.({ ...change, places }, read) ?? {};
  const number = (name: string) => numbers[name] ?? readNumber(read(name) as string);
  return { ...cells, ...follow(rules[column] ?? {}, number, places) };
}

/** A column that the list lacks counts as 0. */
const isNumber = (cell: Cell) =>
  cell === undefined || (!isEmpty(cell) && !Number.isNaN(readNumber(cell as string)));

export class CardCalculation {
  constructor(private readonly kind: CardKind) {}

  /**
   * Takes a change on the card at a position into its line. Fields outside the cards have no position. What the change
   * means may be told otherwise than by the field's event.
   */
  change(field: QuantityRecord, position?: number, call = formulaCall(field)): void {
    // What was typed since the quantity changed stands.
    if (field.isKnown) return;
    const list = shownList(window.newApp ?? {});
    const { card, line } = list.lineAt(position) ?? {};
    if (!card || !line) return;
    const { value = '' } = field;
    const cells: Cells = { [call?.column ?? field.dbname ?? '']: value };
    const cell: CellOf = (name) => cellContent(name in cells ? cells[name] : line.get(name)).value;
    if (this.kind.needs?.some((name) => !isNumber(cell(name)))) return;
    if (call) Object.assign(cells, this.follow(cell, { ...call, value }));
    if (this.kind.waits) delete cells[this.kind.waits];
    writeCells(line, card, cells, field);
  }

  private follow(cell: CellOf, change: LineChange): Cells {
    try {
      return cellsAfter(this.kind, cell, change);
    } catch (error) {
      // The server's tables can't be read: what was typed counts all the same.
      if (error instanceof SyntaxError) return {};
      throw error;
    }
  }
}

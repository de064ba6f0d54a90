/** Keeps price, tax and amount of a purchase line right while the user types on its card. */
import { cellContent } from '@/document/cells';
import { shownList } from '@/document/detail-list';
import { type Cells, type FormulaCall, formulaCall, writeCells } from '@/document/line-formulas';
import { readNumber } from '@/document/numbers';
import type { Cell, Field } from '@/shell/page-document';
import { agreedPrice } from './agreed-price';

/** The columns that forms call by names of their own. */
export interface PriceColumns {
  /** With tax, after the discount. */
  price: string;
  quantity: string;
  amount: string;
}

interface Change extends FormulaCall {
  value: Cell;
}

/**
 * The cells that follow from a change. A changed quantity takes the price agreed for it; a price that was typed
 * stands. The discount on a line, an amount or a factor, leaves its price alone.
 */
export function cellsAfter(
  { price, quantity, amount }: PriceColumns,
  cell: (column: string) => Cell,
  { column, value, places = Bill.dot.money ?? 2 }: Change,
  taxTable: Cell,
): Cells {
  const read = (name: string) => (name === column ? value : cell(name));
  const number = (name: string) => readNumber(read(name) as string);
  const cells: Cells = {};
  const put = (name: string, result: number) => {
    if (Number.isFinite(result)) cells[name] = Bill.FormatNumber(result, places);
  };

  if (column === quantity) {
    const agreed = agreedPrice(read, number(quantity), taxTable);
    if (agreed) {
      put(price, agreed.price);
      put('taxRate', agreed.taxRate);
      if (agreed.invoiceType !== undefined) cells.InvoiceType = agreed.invoiceType;
    }
    // "12." is being typed; the row gets the number.
    cells[quantity] = number(quantity) || 0;
    // The amount comes from the price as it was agreed, not as it is written.
    put(amount, (agreed?.price ?? number(price)) * number(quantity));
  } else if (column === price) put(amount, number(price) * number(quantity));
  else if (column === 'yhmoney') put(amount, number('premoney') - number('yhmoney'));
  else if (column === 'zk') put(amount, number('premoney') * number('zk'));
  return cells;
}

export class LinePrices {
  /** The tax rates by type of invoice, as the last line that had them named them. */
  private taxTable: Cell = '[]';

  constructor(private readonly columns: PriceColumns) {}

  /** Takes a change on the card at a position into its line. Fields outside the cards have no position. */
  change(field: Field, position?: number): void {
    const list = shownList(window.newApp ?? {});
    const card = list.cards[position ?? -1];
    const line = card && list.line(card);
    if (!line) return;
    const { value = '' } = field;
    const call = formulaCall(field);
    const cells: Cells = { [call?.column ?? field.dbname ?? '']: value };
    const cell = (name: string) => cellContent(line.get(name)).value;
    const taxTable = cell('invoiceTypeJson');
    if (taxTable !== undefined) this.taxTable = taxTable;
    if (call) Object.assign(cells, this.follow(cell, { ...call, value }));
    writeCells(line, card, cells, field);
  }

  private follow(cell: (column: string) => Cell, change: Change): Cells {
    try {
      return cellsAfter(this.columns, cell, change, this.taxTable);
    } catch (error) {
      // The server's tables can't be read: what was typed counts all the same.
      if (error instanceof SyntaxError) return {};
      throw error;
    }
  }
}

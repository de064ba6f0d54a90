/** Price, tax and amount of a purchase line, as they follow from each other on its card. */
import type { Cells } from '@/document/line-formulas';
import type { Follows } from '@/document/line-rules';
import { readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { CardKind } from '@/editor/card-calculation';
import type { Cell } from '@/shell/page-document';
import { agreedPrice } from './agreed-price';

/** The columns that forms call by names of their own. */
export interface PriceColumns {
  /** With tax, after the discount. */
  price: string;
  quantity: string;
  amount: string;
}

/**
 * A changed quantity takes the price agreed for it; a price that was typed stands. The discount on a line, an amount or
 * a factor, leaves its price alone; a line without one gets 0.
 */
export function linePrices({ price, quantity, amount }: PriceColumns): CardKind {
  const comesTo = (formula: string): Follows => ({ [amount]: [formula, 'asCalled'] });
  const total = comesTo(`@${price}*@${quantity}`);
  /** The tax rates by type of invoice, as the last line that had them named them. */
  let taxTable: Cell = '[]';

  return {
    rules: {
      [quantity]: total,
      [price]: total,
      yhmoney: comesTo('@premoney-@yhmoney'),
      zk: comesTo('@premoney*@zk'),
    },
    prepare({ column, value, places }, cell) {
      taxTable = cell('invoiceTypeJson') ?? taxTable;
      if (column !== quantity) {
        const lacksPrice = column !== price && isEmpty(cell(price));
        return lacksPrice ? { cells: { [price]: 0 } } : undefined;
      }
      const count = readNumber(value as string);
      // "12." is being typed; the row gets the number.
      const cells: Cells = { [quantity]: count || 0 };
      const agreed = agreedPrice(cell, count, taxTable);
      if (!agreed) return { cells };
      cells[price] = Bill.FormatNumber(agreed.price, places!);
      cells.taxRate = Bill.FormatNumber(agreed.taxRate, places!);
      if (agreed.invoiceType !== undefined) cells.InvoiceType = agreed.invoiceType;
      // The amount comes from the price as it was agreed, not as it is written.
      return { cells, numbers: { [price]: agreed.price } };
    },
  };
}

/**
 * Prices that were agreed with a supplier. Each line of an order brings those of its product: one for each step of
 * the quantity, a fixed one, and one to fall back on.
 */
import { readNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { Cell } from '@/shell/page-document';

export interface AgreedPrice {
  /** With tax. */
  price: number;
  invoiceType: Cell;
  /** In percent. */
  taxRate: number;
}

interface PriceStep {
  /** The first quantity that has the price, and the first that no longer has it. */
  StartF: number | string;
  EndF: number | string;
  TempPrice: number | string;
}

interface InvoiceType {
  TypeId: number | string;
  TaxRate: number | string;
}

/** How the prices of a line were agreed: not at all, with tax or, any other number, without. */
const NONE = 0;
const WITH_TAX = 1;

const withTax = (price: number, taxRate: number) => price * (1 + taxRate * 0.01);

/** The tax rate of a type of invoice, from the server's table of them; fails on a text that isn't one. */
export function taxRateOf(invoiceType: Cell, table: Cell): number {
  if (isEmpty(table)) return 0;
  const types = JSON.parse(String(table)) as InvoiceType[];
  return Number(types.find(({ TypeId }) => Number(TypeId) === Number(invoiceType))?.TaxRate) || 0;
}

/** The price in the last step that holds the quantity; 0 when none does. */
function stepPrice(steps: Cell, quantity: number): number {
  if (isEmpty(steps)) return 0;
  const fitting = (JSON.parse(String(steps)) as PriceStep[]).filter(
    ({ StartF, EndF }) => Number(StartF) <= quantity && quantity < Number(EndF),
  );
  return Number(fitting.pop()?.TempPrice) || 0;
}

/**
 * The price agreed for a quantity; nothing when the line has no agreed prices. Fails when the server's tables of
 * steps and tax rates can't be read.
 */
export function agreedPrice(
  cell: (column: string) => Cell,
  quantity: number,
  taxTable: Cell,
): AgreedPrice | undefined {
  const number = (column: string) => readNumber(cell(column) as string) || 0;
  const agreement = number('IsTax');
  if (agreement <= NONE) return undefined;

  const price = stepPrice(cell('StairPriceJson'), quantity) || number('FixedPrice');
  const invoiceType = cell(price ? 'PriceInvoiceType' : 'InvoiceTypeStrategy');
  const taxRate = taxRateOf(invoiceType, taxTable);
  // The price to fall back on never includes tax.
  if (!price) return { price: withTax(number('PriceStrategy'), taxRate), invoiceType, taxRate };
  return { price: agreement === WITH_TAX ? price : withTax(price, taxRate), invoiceType, taxRate };
}

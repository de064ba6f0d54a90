/** The lines of contracts: their columns, the forms that have them open, and what the lines of older contracts hold. */
import type { Field, Group } from '../../src/shell/page-document.ts';
import { priceFor, round, taxRate } from '../company/prices.ts';
import { type Product, productById } from '../company/products.ts';
import type { Contract, Instalment } from '../company/sales.ts';
import { places } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  openedForm,
  type OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { tells } from '../framework/fields.ts';
import type { PageRequest } from '../framework/page.ts';
import { records } from '../framework/records.ts';

export interface ContractLine {
  id: number;
  product: Product;
  quantity: number;
  /** With tax, before discount and concession. */
  price: number;
  discount: number;
  concession: number;
  /** In percent. */
  taxRate: number;
  remark: string;
}

export function createLine(id: number, product: Product, quantity: number): ContractLine {
  const { price, invoiceType } = priceFor(product, quantity);
  const terms = { discount: 1, concession: 0, taxRate: taxRate(invoiceType), remark: '' };
  return { id, product, quantity, price, ...terms };
}

/** The line with another quantity, which has a price of its own. */
export const priced = (line: ContractLine, quantity: number): ContractLine => ({
  ...line,
  quantity,
  price: priceFor(line.product, quantity).price,
});

/** Pieces of a product that is there already join its line. */
export function addPieces(
  { company }: PageRequest,
  lines: OpenLines<ContractLine>,
  product: Product,
  count: number,
): ContractLine {
  const known = lines.lines.find((line) => line.product === product);
  const line = known ? priced(known, known.quantity + count) : createLine(company.nextId(), product, count);
  lines.put(line);
  return line;
}

/** What one piece costs in the end. */
export const finalPrice = ({ price, discount, concession, quantity }: ContractLine) =>
  round(price * discount - (quantity ? concession / quantity : 0));

export const totalOf = (line: ContractLine) =>
  round(line.price * line.discount * line.quantity - line.concession);

export const sumOf = (lines: ContractLine[]) => round(lines.reduce((sum, line) => sum + totalOf(line), 0));

/** The lines of contracts that were changed since they were signed. */
const changed = records(() => new Map<Contract, ContractLine[]>());

export function linesOf({ company }: PageRequest, contract: Contract): ContractLine[] {
  const known = changed(company);
  if (!known.has(contract)) {
    const lines = [...contract.left].map(([product, count]) => createLine(company.nextId(), product, count));
    known.set(contract, lines);
  }
  return known.get(contract)!;
}

// What is open on a form

export interface OpenContract {
  /** Absent on the form for a new one. */
  contract?: Contract;
  lines: OpenLines<ContractLine>;
  /** Those that were planned. */
  instalments?: Instalment[];
}

export function openedBy(request: PageRequest): OpenContract {
  const opened = openedForm<OpenContract>(request);
  const text = request.text('contractlist');
  if (text) opened.lines.take(readLines(text, opened, request), request);
  return opened;
}

/**
 * A line keeps its concession until its price or its quantity changes. What the customer pays for a piece counts: another
 * quantity may change only that.
 */
function readLines(text: string, { lines }: OpenContract, { company }: PageRequest): ContractLine[] {
  return readList(text).map((cells) => {
    const numbers = [cells.id, cells.num1, cells.PriceIncludeTax, cells.priceAfterTax].map(Number);
    const [id, quantity, price, paid] = numbers as [number, number, number, number];
    const line = lines.find(id) ?? createLine(id, productById(company, cells.ProductID), quantity);
    if (line.quantity === quantity && line.price === price && finalPrice(line) === paid) return line;
    const changed = { ...line, quantity, price, concession: 0 };
    return finalPrice(changed) === paid ? changed : { ...changed, price: round(paid / line.discount) };
  });
}

// The columns

type Column = DetailColumn<ContractLine>;

const computes = (dbname: string) => tells(`client:HandleFieldFormul("${dbname}",${places.money})`);
const money = { uitype: 'moneybox', numbit: places.money, cansave: 1 } as const;
const price = (dbname: string) => ({ ...money, dbtype: 'salesprice', ...computes(dbname) });

/** A new contract has its lines under another name, and leaves the price after the discount to the client. */
const columnsOf = (isNew: boolean): Column[] => [
  carried('id', ({ id }) => id),
  carried('mxid', ({ id }) => id),
  carried('ProductID', ({ product }) => product.id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  info('type1', '产品型号', ({ product }) => product.model),
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, { ...quantityColumn, ...computes('num1') }),
  input('PriceIncludeTax', '含税单价', (line) => line.price, price('PriceIncludeTax')),
  info('discount', '折扣率', ({ discount }) => discount, { uitype: 'numberbox', numbit: 2, cansave: 1 }),
  (isNew ? info : input)('priceAfterTax', '折后单价', finalPrice, price('priceAfterTax')),
  info('MoneyAfterTax', '金额', totalOf, money),
  carried('money1', totalOf),
];

export const details = ({ contract, lines }: OpenContract): Group =>
  field.group('details', '合同明细', [
    field.addingButtons('common'),
    detailList('contractlist', '合同明细', columnsOf(!contract), lines, 'MoneyAfterTax'),
  ]);

/** The sign by which a form is known, as a field of it. */
export const signOf = ({ lines }: OpenContract): Field => field.hidden('formsign', lines.sign);

export const english = {
  折扣率: 'Discount',
  折后单价: 'Discounted price',
};

/** The form on which a quotation is written. A line is changed on its card, or on a page of its own. */
import { randomUUID } from 'node:crypto';
import type { Group, PageDocument } from '../../src/shell/page-document.ts';
import { day } from '../company/dates.ts';
import { invoiceTypes, round } from '../company/prices.ts';
import { productById } from '../company/products.ts';
import { call, type Form, places, saveButton, sheet } from '../framework/answers.ts';
import {
  carried,
  type DetailColumn,
  detailList,
  info,
  input,
  openedForm,
  OpenLines,
  quantityColumn,
  readList,
} from '../framework/details.ts';
import * as field from '../framework/fields.ts';
import { readonly, required, tells } from '../framework/fields.ts';
import { formPage } from '../framework/form.ts';
import { type Page, type PageRequest, type Pages, refuse } from '../framework/page.ts';
import { addPieces, type ContractLine, createLine, finalPrice } from './contract-lines.ts';
import { taken } from './products.ts';
import { addQuotation } from './quotations.ts';

/**
 * Builds the form for a quotation and the page for a single line, and keeps the lines in the
 * session while the form is open. Opening creates an empty set of lines under a random sign, and
 * the form carries that sign so that later requests find the same set. Each request first merges
 * the posted rows into it through linesOf; then a line is changed, added, opened or deleted, or
 * the whole is saved. Saving takes two rounds, the first asking for a concession and the second
 * storing the quotation. quotationPage takes columns and a line page as parameters, so similar
 * documents can share this flow.
 */
export type Lines = OpenLines<ContractLine>;

/** What the client adds up. */
const totalOf = (line: ContractLine) => round(finalPrice(line) * line.quantity);

/**
 * Takes the tax out of an amount that includes it: 113 at a rate of 13 becomes 113 / 1.13 = 100.
 */
const untaxed = ({ taxRate }: ContractLine, amount: number) => round(amount / (1 + taxRate / 100));

/** What follows from a price or a quantity: the form and the page of a line both have it. */
const numbers: Record<string, (line: ContractLine) => number> = {
  priceIncludeTax: ({ price }) => price,
  price1: (line) => untaxed(line, line.price),
  discount: ({ discount }) => discount,
  taxRate: ({ taxRate }) => taxRate,
  // A product without a scheme counts as 0, tax not included.
  includeTax: ({ product }) => Number(product.scheme?.taxIncluded ?? false),
  priceAfterDiscount: (line) => untaxed(line, finalPrice(line)),
  priceAfterTaxClone: finalPrice,
  moneyBeforeTax: (line) => untaxed(line, totalOf(line)),
  // Taken as the difference and not worked out from the rate, so that the untaxed amount and the
  // tax add up to the total: 113 less 100 leaves 13.
  taxValue: (line) => round(totalOf(line) - untaxed(line, totalOf(line))),
};

/**
 * The field passes its own name to the client's handler, which is how the handler knows what was
 * edited.
 */
export const computes = (dbname: string, ...more: unknown[]) =>
  tells(call('client:HandleFieldFormul', dbname, places.money, ...more));
const computesOnForm = (dbname: string) => computes(dbname, '', true);
export const money = { uitype: 'moneybox', numbit: places.money, cansave: 1 } as const;

/**
 * The carried numbers at the end are not only for the client: lineFrom reads the price, the
 * discount and the tax rate back from them when the rows are posted.
 */
export const columns: DetailColumn<ContractLine>[] = [
  carried('id', ({ id }) => id),
  carried('ProductID', ({ product }) => product.id),
  info('productPhoto', '产品图片', ({ product }) => `/pictures/${product.shape}.svg`),
  info('title', '产品名称', ({ product }) => product.title),
  info('order1', '产品编号', ({ product }) => product.code),
  { header: { dbname: 'unitname' }, cell: ({ product }) => product.unit },
  input('num1', '数量', ({ quantity }) => quantity, { ...quantityColumn, ...computesOnForm('num1') }),
  input('priceAfterTax', '折后单价', finalPrice, { ...money, ...computesOnForm('priceAfterTax') }),
  info('money1', '金额', totalOf, money),
  ...Object.entries(numbers).map(([name, number]) => carried(name, number)),
];

/** A line as the form or its own page has it. */
function lineFrom(cells: Record<string, string>, { company }: PageRequest, lines: Lines): ContractLine {
  const [id, quantity] = [Number(cells.id), Number(cells.num1)];
  // An id that is not among the open lines makes a new line from the posted product; a known one
  // keeps its product and whatever else is not posted.
  const known = lines.find(id) ?? createLine(id, productById(company, cells.ProductID), quantity);
  // Only these four values are taken from the client. The price after discount and the totals are
  // worked out again from them, so an edit to one of those counts only through what the client
  // puts into these fields.
  return {
    ...known,
    quantity,
    price: Number(cells.priceIncludeTax),
    discount: Number(cells.discount),
    taxRate: Number(cells.taxRate),
  };
}

/**
 * What lineFrom needs, except for ProductID. That is read only for unknown lines, which postedLine
 * turns away.
 */
const entered = ['id', 'num1', 'priceIncludeTax', 'discount', 'taxRate'];

/** A single line, as its own page posts it, or the form when that is to open. */
export function postedLine(request: PageRequest, lines: Lines): ContractLine {
  // Must come before lineFrom, which would otherwise try to create a line anew under the id of a
  // deleted one.
  if (!lines.find(request.number('id'))) refuse('该明细已被删除');
  return lineFrom(Object.fromEntries(entered.map((name) => [name, request.text(name)])), request, lines);
}

/** What is open on the form, with what it holds of that, where it says so. */
export function linesOf(request: PageRequest): Lines {
  const lines = openedForm<{ lines: Lines }>(request).lines;
  const text = request.text('pricelist');
  // A request without rows, such as one from the page of a line, leaves the open lines as they
  // are.
  if (text)
    lines.take(
      readList(text).map((cells) => lineFrom(cells, request, lines)),
      request,
    );
  return lines;
}

/**
 * The hidden id and formsign are what lead the posted page back to its line and its form.
 */
export const linePage = (line: ContractLine, { sign }: Lines): Form => {
  const { id, product, quantity, taxRate } = line;
  const price = (dbname: string, title: string, value: number) =>
    field.money(dbname, title, value, computes(dbname));
  // For amounts that only follow from the others: shown, but not open to editing.
  const result = (dbname: string, title: string) =>
    field.money(dbname, title, numbers[dbname]!(line), readonly);
  return {
    title: '编辑明细项',
    tools: [saveButton()],
    groups: [
      field.group('product', '产品信息', [
        field.text('title', '产品名称', product.title, readonly),
        field.text('order1', '产品编号', product.code, readonly),
        field.hidden('id', id),
        field.hidden('formsign', sign),
      ]),
      field.group('price', '价格信息', [
        field.number('num1', '数量', quantity, { ...required, ...computes('num1'), unit: product.unit }),
        price('priceIncludeTax', '含税单价', line.price),
        price('price1', '未税单价', untaxed(line, line.price)),
        field.number('discount', '折扣', line.discount, { ...computes('discount'), max: 1 }),
        price('priceAfterTax', '折后单价', finalPrice(line)),
        field.number('taxRate', '税率(%)', taxRate, computes('taxRate')),
        price('moneyBeforeTax', '未税金额', untaxed(line, totalOf(line))),
        result('taxValue', '税额'),
        price('money1', '含税总额', totalOf(line)),
        ...['includeTax', 'priceAfterDiscount', 'priceAfterTaxClone'].map((name) =>
          field.hidden(name, numbers[name]!(line)),
        ),
      ]),
    ],
  };
};

export function checkLine({ product, quantity, price }: ContractLine): void {
  // Written as a negation so that a quantity which is not a number is refused too, as NaN fails
  // every comparison.
  if (!(quantity > 0)) refuse(`数量必须大于0：${product.title}`);
  // A price of 0 is allowed, for goods given free.
  if (!(price >= 0)) refuse(`单价不正确：${product.title}`);
}

/**
 * Refuses at the first problem, in the order customer, missing lines, each line, subject.
 */
function check(request: PageRequest, { lines }: Lines) {
  const customer =
    request.company.customers.find(({ id }) => id === request.number('company')) ?? refuse('请选择客户');
  if (!lines.length) refuse('请添加报价明细');
  lines.forEach(checkLine);
  return { title: request.text('title') || refuse('请填写报价主题'), customer };
}

/** A concession on the whole is granted as an amount or as a rate. */
const confirmation = (total: number): Group =>
  field.group('confirmation', '确认报价', [
    field.composite('total', '', [field.hidden('premoney', total)], { visible: false, nshow: false }),
    field.composite('yhdiv', '优惠', [
      field.field('radioboxs', 'yhtype', '', '0', {
        source: { options: field.choices(['金额', '折扣']).map(({ n }, v) => ({ n, v })) },
        ...tells('client:HandleSaleType()'),
      }),
      field.money('yhmoney', '', 0),
      field.field('discntbitbox', 'zk', '', 1, { min: 0, max: 1 }),
    ]),
    field.money('money1', '优惠后总额', total.toFixed(places.money), readonly),
  ]);

/** The form of a quotation, or of a document like it, whose lines have these columns and open like this. */
export const quotationPage = (
  columns: DetailColumn<ContractLine>[],
  openLine: (request: PageRequest, line: ContractLine, lines: Lines) => Form | PageDocument,
): Page => {
  // Used for the first drawing and for each redrawing, so both show the same group.
  const details = (lines: Lines): Group =>
    field.group('details', '报价明细', [
      field.addingButtons('common'),
      detailList('pricelist', '报价明细', columns, lines, 'money1'),
    ]);

  return formPage<Lines>({
    open(request) {
      const lines: Lines = new OpenLines<ContractLine>(randomUUID(), []);
      // Stored before the form is sent, so that its first request already finds the lines.
      request.session.forms.set(lines.sign, { lines });
      const customers = '../../../../sysn/view/sales/customer/CustomerList.ashx';
      return {
        title: '报价添加',
        tools: [],
        groups: [
          field.group('base', '基本信息', [
            field.text('title', '报价主题', `${day(0)}报价`, required),
            field.link('company', '客户', request.company.customers[0], customers, required),
            field.select('invoiceType', '发票类型', 1, field.options(invoiceTypes)),
            field.hidden('formsign', lines.sign),
          ]),
          details(lines),
        ],
      };
    },
    held: linesOf,
    changed(request, lines) {
      // The page of a line tells of it before the form does.
      if (request.has('id')) {
        const changed = postedLine(request, lines);
        // Swaps the line in its place, which keeps the order of the rows.
        lines.lines = lines.lines.map((line) => (line.id === changed.id ? changed : line));
      }
      // This is the key that the product list answered with when the product was taken.
      const key = request.number('addData');
      if (key) {
        const { product, unit } = taken(request.company, key);
        // Quantities are kept in pieces, so taking one box of size 10 adds 10.
        addPieces(request, lines, product, unit.size);
      }
      // Only the group of lines goes back; the subject and the customer are not part of the
      // answer.
      return { newbill: { groups: [details(lines)] } };
    },
    // The line page opens with the values as posted, including edits that the form has not saved.
    openLine: (request, lines) => openLine(request, postedLine(request, lines), lines),
    deleteLine: (request, lines) => lines.remove(request.number('keyfieldvalue')),
    save(request, lines): PageDocument | string {
      const { title, customer } = check(request, lines);
      const total = round(lines.lines.reduce((sum, line) => sum + totalOf(line), 0));
      // The confirmation is what brings yhtype, so its absence marks the first round. The checks
      // above run in both rounds, since the lines may change in between.
      if (!request.has('yhtype')) return sheet(request, '确认报价', confirmation(total));
      // Type 1 is the rate and 0 the amount, by their places among the radio choices. From 1000, a
      // rate of 0.9 leaves 900 and a deduction of 50 leaves 950.
      const amount = round(
        request.number('yhtype') === 1 ? total * request.number('zk') : total - request.number('yhmoney'),
      );
      // Stops a deduction larger than the total, and an amount that is not a number. A result of
      // exactly 0 passes.
      if (!(amount >= 0)) refuse('优惠金额不能超过总额');
      addQuotation(request.company, { title, customer, amount, lines: lines.lines });
      return '提交成功';
    },
  });
};

const page = 'sysn/view/sales/price/Price.ashx';

export const pages: Pages = { [page]: quotationPage(columns, (_, line, lines) => linePage(line, lines)) };

export const english = {
  报价明细: 'Quoted lines',
  '便于您使用该功能扫描产品码，用于报价添加报价明细录入': 'You scan products into the quotation',
  确认报价: 'Confirm the quotation',
  请填写报价主题: 'Please enter a subject',
  请添加报价明细: 'Please add lines',
};

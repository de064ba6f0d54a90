/**
 * Price, tax, discount and concession of a line on the page on which it is edited: the user changes any of them, and
 * the others follow.
 */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { form } from '@/editor/editor-script';
import type { Follows, Results, Rules } from '@/document/line-rules';
import type { LineKind, Numbers } from '@/editor/line-calculation';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { agreedPrice, taxRateOf } from './agreed-price';

/** One and the tax. */
const TAXED = '(1+@taxRate*0.01)';
/** With tax and discount; after the concession, too; and what the user has made of either. */
const GROSS = '@priceAfterTax*@discount*@num1';
const NET = `(${GROSS}-@Concessions)`;
const TYPED_NET = '(@TaxDstMoney-@Concessions)';
const TYPED_GROSS = '(@money1+@Concessions)';

/** The amounts that a total after the concession comes to. */
const amounts = (net: string): Follows => ({
  money1: [net, 'asCalled'],
  moneyAfterDiscount: [`${net}/${TAXED}`, 'asCalled'],
  taxValue: [`${net}-${net}/${TAXED}`, 'asCalled'],
  priceAfterDiscountTax: [`${net}/@num1`, 'price'],
});

const discounted: Follows = { priceAfterDiscount: [`@priceAfterTax/${TAXED}*@discount`, 'price'] };
const untaxed: Follows = { price1: [`@priceAfterTax/${TAXED}`, 'price'] };
const totals: Follows = {
  priceAfterDiscountTaxPre: ['@priceAfterTax*@discount', 'price'],
  TaxDstMoney: [GROSS, 'asCalled'],
  ...amounts(NET),
};

/** The prices that a total before the concession comes to. */
const prices = (gross: string): Follows => ({
  priceAfterDiscountTaxPre: [`${gross}/@num1`, 'price'],
  priceAfterTax: [`${gross}/@num1/@discount`, 'price'],
  price1: [`${gross}/@num1/@discount/${TAXED}`, 'price'],
  priceAfterDiscount: [`${gross}/@num1/${TAXED}`, 'price'],
});

const { moneyAfterDiscount, taxValue } = amounts(NET);
const taxChange: Follows = {
  moneyAfterDiscount: moneyAfterDiscount!,
  taxValue: taxValue!,
  ...untaxed,
  ...discounted,
};

const ofOrder: Rules = {
  num1: { priceAfterTax: ['@priceAfterTax', 'price'], ...totals, ...discounted },
  price1: {
    priceAfterDiscount: ['@price1*@discount', 'price'],
    priceAfterTax: [`@price1*${TAXED}`, 'price'],
    ...totals,
  },
  discount: { ...discounted, ...totals },
  priceAfterTax: { ...untaxed, ...discounted, ...totals },
  taxRate: taxChange,
  invoiceType: taxChange,
  TaxDstMoney: { ...amounts(TYPED_NET), ...prices('@TaxDstMoney') },
  Concessions: { ...amounts(NET), taxValue: [`${NET}-${TYPED_NET}/${TAXED}`, 'asCalled'] },
  moneyAfterDiscount: {
    priceAfterDiscountTax: ['@money1/@num1', 'price'],
    taxValue: ['@money1-@moneyAfterDiscount', 'asCalled'],
    TaxDstMoney: [TYPED_GROSS, 'asCalled'],
    ...prices(TYPED_GROSS),
  },
  money1: { ...amounts('@money1'), TaxDstMoney: [TYPED_GROSS, 'asCalled'], ...prices(TYPED_GROSS) },
  pricejy: {},
};

/** A request knows neither tax nor discount when its price or its total is typed. */
const ofRequest: Rules = {
  ...ofOrder,
  price1: {
    priceAfterDiscount: ['@price1', 'price'],
    priceAfterTax: ['@price1', 'price'],
    priceAfterDiscountTaxPre: ['@priceAfterTax', 'price'],
    TaxDstMoney: ['@priceAfterTax*@num1', 'asCalled'],
    money1: ['@priceAfterTax*@num1', 'asCalled'],
    moneyAfterDiscount: ['@priceAfterTax*@num1', 'asCalled'],
    taxValue: ['0', 'asCalled'],
    priceAfterDiscountTax: ['@priceAfterTax*@num1/@num1', 'price'],
  },
  money1: {
    priceAfterDiscountTax: ['@money1/@num1', 'price'],
    TaxDstMoney: [TYPED_GROSS, 'asCalled'],
    priceAfterDiscountTaxPre: [`${TYPED_GROSS}/@num1`, 'price'],
    priceAfterTax: [`${TYPED_GROSS}/@num1`, 'price'],
    priceAfterDiscount: [`${TYPED_GROSS}/@num1`, 'price'],
    price1: [`${TYPED_GROSS}/@num1`, 'price'],
    moneyAfterDiscount: ['@money1', 'asCalled'],
    taxValue: ['0', 'asCalled'],
  },
};

const valueOf = (column: string): Cell => fieldNamed(fieldsOf(form().bill.groups), column)?.value;

/** A quantity takes the price that was agreed for it, and with the price its tax. */
function takeAgreedPrice(numbers: Numbers, places: number): Results {
  const agreed = agreedPrice(valueOf, numbers.get('num1') ?? 0, valueOf('invoiceTypeJson'));
  if (!agreed) return {};
  const { price, invoiceType } = agreed;
  const taxRate = Bill.FormatNumber(agreed.taxRate, places);
  numbers.set('taxRate', Number(taxRate)).set('priceAfterTax', price);
  const untaxed = price / (1 + Number(taxRate) * 0.01);
  const price1 = Bill.FormatNumber(untaxed, windowDocument()?.header.pricebit?.store ?? 0);
  const options = fieldNamed(fieldsOf(form().bill.groups), 'invoiceType')?.source?.options;
  const type = options?.find(({ v }) => Number(v) === Number(invoiceType));
  return { taxRate, price1, ...(type && { invoiceType: type.v as string }) };
}

/** The tax of a chosen type of invoice. */
function takeTax(numbers: Numbers, places: number): Results {
  const table = valueOf('invoiceTypeJson');
  if (isEmpty(table)) throw new SyntaxError('No type of invoice has a tax');
  const taxRate = Bill.FormatNumber(taxRateOf(valueOf('invoiceType'), table), places);
  numbers.set('taxRate', Number(taxRate));
  return { taxRate };
}

/** The total of an amount without tax. */
function addTax(numbers: Numbers, places: number): Results {
  const total = (numbers.get('moneyAfterDiscount') ?? 0) * (1 + (numbers.get('taxRate') ?? 0) * 0.01);
  numbers.set('money1', Number(Bill.FormatNumber(total, places)));
  return {};
}

const others = [
  'priceAfterDiscount',
  'priceAfterDiscountTaxPre',
  'priceAfterDiscountTax',
  'taxValue',
  'includeTax',
  'FixedPrice',
  'PriceInvoiceType',
  'PriceStrategy',
  'IsTaxStrategy',
  'InvoiceTypeStrategy',
];

export const lineOfOrder: LineKind = {
  rules: ofOrder,
  others,
  quantity: 'num1',
  prepare(typed, numbers, places) {
    const first = { num1: takeAgreedPrice, invoiceType: takeTax, moneyAfterDiscount: addTax }[typed];
    return first?.(numbers, places) ?? {};
  },
};

export const lineOfRequest: LineKind = {
  rules: ofRequest,
  aliases: { Num1: 'num1', Price1: 'price1', Money1: 'money1' },
  others,
  quantity: 'Num1',
  prepare(typed, numbers, places) {
    if (typed === 'num1') numbers.set('discount', 1).set('priceAfterTax', numbers.get('price1') ?? 0);
    return lineOfOrder.prepare!(typed, numbers, places);
  },
};

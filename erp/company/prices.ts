import type { Product } from './products.ts';

export interface InvoiceType {
  id: number;
  title: string;
  /** In percent. */
  rate: number;
}

export const invoiceTypes: InvoiceType[] = [
  { id: 1, title: '增值税专用发票', rate: 13 },
  { id: 2, title: '增值税普通发票', rate: 3 },
  { id: 3, title: '收据', rate: 0 },
];

export interface Currency {
  id: number;
  title: string;
  sign: string;
  rate: number;
}

export const currencies: Currency[] = [
  { id: 1, title: '人民币', sign: '￥', rate: 1 },
  { id: 2, title: '美元', sign: '$', rate: 7.1256 },
  { id: 3, title: '欧元', sign: '€', rate: 7.8034 },
  { id: 4, title: '日元', sign: 'JP￥', rate: 0.0479 },
];

export const round = (value: number, places = 2) =>
  Number(`${Math.round(Number(`${value}e${places}`))}e-${places}`);

export const taxRate = (invoiceType: number) => invoiceTypes.find(({ id }) => id === invoiceType)?.rate ?? 0;

export interface Price {
  /** With tax. */
  price: number;
  invoiceType: number;
}

/** What one piece costs when that many are bought; the client computes the same while one types. */
export function priceFor({ price, scheme }: Product, quantity: number): Price {
  if (!scheme) return { price: round(price * (1 + taxRate(1) / 100)), invoiceType: 1 };
  const { invoiceType, steps, fixed, taxIncluded } = scheme;
  const agreed = steps.findLast(({ from, to }) => from <= quantity && quantity < to)?.price || fixed;
  return { price: round(taxIncluded ? agreed : agreed * (1 + taxRate(invoiceType) / 100)), invoiceType };
}

export const english = {
  人民币: 'Chinese yuan',
  美元: 'US dollar',
  欧元: 'Euro',
  日元: 'Japanese yen',
  增值税专用发票: 'Special VAT invoice',
  增值税普通发票: 'General VAT invoice',
  收据: 'Receipt',
};

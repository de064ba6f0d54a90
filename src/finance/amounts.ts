import { Big } from 'big.js';
import { leadingNumber } from '@/document/numbers';
import type { Field } from '@/shell/page-document';

/** An amount with a comma at each thousand. */
export function numberWithCommas(amount: string | number): string {
  const text = String(amount);
  if (!(Math.abs(Number(text)) > 999)) return text;
  const [whole = '', fraction] = text.split('.');
  return whole.replace(/\B(?=(?:\d{3})+$)/g, ',') + (fraction ? `.${fraction}` : '');
}

const exact = (amount: Field['value']) => new Big(leadingNumber(amount as string) || 0);

/** What is left of an amount when another is taken away, with so many decimals. Texts that are no numbers count as 0. */
export const amountLeft = (whole: Field['value'], taken: Field['value'], places: number): string =>
  exact(whole).minus(exact(taken)).toFixed(places);

export const isMore = (one: Field['value'], other: Field['value']): boolean => exact(one).gt(exact(other));

export const amountSum = (amounts: Field['value'][], places: number): string =>
  amounts.reduce<Big>((sum, amount) => sum.plus(exact(amount)), new Big(0)).toFixed(places);

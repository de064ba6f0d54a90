import { Big } from 'big.js';
import { leadingNumber } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** The decimals of the amounts on a page whose document may not say how many they have. */
export function moneyPlaces(): number {
  const { moneybit } = windowDocument()?.header ?? {};
  return Number(isEmpty(moneybit) ? (Bill.dot.money ?? 2) : moneybit) || 0;
}

const exact = (amount: Field['value']) => new Big(leadingNumber(amount as string) || 0);

/** What is left of an amount when another is taken away, with so many decimals. Texts that are no numbers count as 0. */
export const amountLeft = (whole: Field['value'], taken: Field['value'], places: number): string =>
  exact(whole).minus(exact(taken)).toFixed(places);

export const isMore = (one: Field['value'], other: Field['value']): boolean => exact(one).gt(exact(other));

export const amountSum = (amounts: Field['value'][], places: number): string =>
  amounts.reduce<Big>((sum, amount) => sum.plus(exact(amount)), new Big(0)).toFixed(places);

import { Big } from 'big.js';
import { leadingNumber } from '@/document/numbers';
import type { Field } from '@/shell/page-document';

const exact = (amount: Field['value']) => new Big(leadingNumber(amount as string) || 0);

/** What is left of an amount when another is taken away, with so many decimals. Texts that are no numbers count as 0. */
export const amountLeft = (whole: Field['value'], taken: Field['value'], places: number): string =>
  exact(whole).minus(exact(taken)).toFixed(places);

export const isMore = (one: Field['value'], other: Field['value']): boolean => exact(one).gt(exact(other));

export const amountSum = (amounts: Field['value'][], places: number): string =>
  amounts.reduce<Big>((sum, amount) => sum.plus(exact(amount)), new Big(0)).toFixed(places);

/** What customers still have to pay for their contracts, in instalments. */
import type { Contract } from './sales.ts';

export interface Receivable {
  id: number;
  contract: Contract;
  amount: number;
  received: number;
  /** The day on which it is to be paid. */
  due: string;
}

/** Amounts are added up in cents: sums of decimal fractions aren't exact. */
export const sumOf = (...amounts: number[]): number =>
  amounts.reduce((total, amount) => total + Math.round(amount * 100), 0) / 100;

export const openAmount = ({ amount, received }: Receivable): number => sumOf(amount, -received);

/** What is to be paid for a contract from now on; its numbers follow those that there are. */
export function receivablesOf(contract: Contract, known: Receivable[]): Receivable[] {
  const { instalments } = contract;
  let rest = contract.amount;
  return instalments.map(({ share, due }, place) => {
    // The last one takes what rounding leaves.
    const amount = place < instalments.length - 1 ? sumOf(contract.amount * share) : rest;
    rest = sumOf(rest, -amount);
    return { id: known.length + place + 1, contract, amount, received: 0, due };
  });
}

export const createReceivables = (contracts: Contract[]): Receivable[] =>
  contracts
    .filter(({ state }) => state === '执行中')
    .reduce<Receivable[]>((known, contract) => [...known, ...receivablesOf(contract, known)], []);

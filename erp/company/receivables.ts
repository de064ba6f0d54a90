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
export const receivablesOf = (contract: Contract, known: Receivable[]): Receivable[] =>
  contract.instalments.map(({ share, due }, place) => ({
    id: known.length + place + 1,
    contract,
    amount: sumOf(contract.amount * share),
    received: 0,
    due,
  }));

export const createReceivables = (contracts: Contract[]): Receivable[] =>
  contracts
    .filter(({ state }) => state === '执行中')
    .reduce<Receivable[]>((known, contract) => [...known, ...receivablesOf(contract, known)], []);

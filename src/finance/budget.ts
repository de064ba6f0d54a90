/** What is left of the budget that a claim draws on: the server tells what overdraws it, and what that means. */
import type { RowTable } from '@/cards/card';
import { escaped } from '@/fields/file-markup';
import { refuseAnswer } from '@/own-pages/service';
import { newerPages } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import type { PostedValues } from '@/shell/envelope';
import { t } from '@/shell/language';
import type { DocumentBody } from '@/shell/page-document';

/** What a claim over its budget comes to. */
export const control = { refused: 1, approved: 2, noted: 3 } as const;

interface Excess {
  /** The line that overdraws the budget, or -1 for the claim as a whole. */
  id?: number | string;
  /** The name of the currency. */
  bzname?: string;
  /** What is left. */
  residuemoney?: number | string;
}

export interface Budget {
  /** One of those above; anything else stands for no control. */
  controltype: number | string;
  excesslist?: Excess[] | null;
}

type Answer = { body?: DocumentBody & { json?: Budget } };

export async function askBudget(values: PostedValues, { model, action }: DocumentBody): Promise<Budget> {
  const answer = await postWithoutAsking<Answer | undefined>(
    `${newerPages()}/uview/finace/Pages/ExpensesClaim/GetBudgetMoney.ashx?`,
    window.getParams(values, model, action, 'BudgetMoney'),
    { unguarded: true },
  );
  return answer?.body?.json ?? refuseAnswer(answer);
}

const WHOLE = -1;

function noteOf({ bzname = '', residuemoney }: Excess): string {
  const left = Bill.FormatNumber(residuemoney, Bill.dot.money ?? 0);
  return `(${t('剩余预算')}：${bzname} ${left})`;
}

const excessOf = ({ excesslist }: Budget, line: unknown) =>
  excesslist?.filter(({ id }) => Number(id) === Number(line)).pop();

/** What the head of a claim says of its budget; empty when there is enough. */
export function noteOnClaim(budget: Budget): string {
  const excess = excessOf(budget, WHOLE);
  return excess ? noteOf(excess) : '';
}

/** The lines of a claim, in which grey words behind the class of an expense tell what is left for it. */
export function withNotes(table: RowTable, budget: Budget): RowTable {
  const { cols = [], rows = [] } = table;
  const placeOf = (column: string, usual: number) => {
    const place = cols.findIndex(({ id }) => id === column);
    return place < 0 ? usual : place;
  };
  const [sort, line] = [placeOf('lname', 1), placeOf('id', 4)];
  return {
    ...table,
    rows: rows.map((row) => {
      const sent = String(row[sort] ?? '');
      const name = sent.includes('<span') ? sent.split('<')[0] : sent;
      const excess = excessOf(budget, row[line]);
      const note = excess ? `<span style="color:#999999">${escaped(noteOf(excess))}</span>` : '';
      return row.map((cell, place) => (place === sort ? name + note : cell));
    }),
  };
}

/** What the sort bar does with its options, and what pages call of it. */
import { listHooks } from '@/cards/list-script';
import type { Field } from '@/shell/page-document';
import type { FilterMap, FilterRecord } from './filter-records';
import type { SortOption } from './sort-options';

declare global {
  interface ListHooks {
    /** Looked for: the list is sorted by fields that go to the server, and not by one order. */
    assignList?: unknown;
  }
}

/** How a list is sorted and filtered, as its page holds it. */
export interface SortRecord {
  sorts: (SortOption & { fie?: Field })[];
  condition: FilterRecord[];
  /** The filter in force. */
  conditionVal?: string | FilterMap;
}

export interface SortBarMethods {
  openCondition(): void;
  closeCondition(): void;
  reset(): void;
  confirm(): void;
  getConditions(): FilterMap;
}

/** The new order, as the page is told of it: its value; or that of a field, with the place of the option. */
export type SortChoice = [order: string | undefined, place?: number];

/** An option has been tapped: it sorts upwards first, and then turns with every tap. */
export function chooseSort({ sorts }: SortRecord, place: number): SortChoice {
  const option = sorts[place]!;
  const { fie } = option;
  if (listHooks().assignList && fie) {
    fie.value = String(fie.value) === '1' ? '-1' : '1';
    option.selVal = fie.value === '1' ? 0 : 1;
    return [fie.value, place];
  }
  const direction = option.selVal === 0 ? 1 : 0;
  for (const one of sorts) one.selVal = '';
  option.selVal = direction;
  return [option.val[direction]];
}

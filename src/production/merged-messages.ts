/** What the page of merged lines tells the requisition whose line stands for them. */
import type { Cell } from '@/shell/page-document';

export const mergedMessages = {
  /** They have been saved. */
  saved: 'MobileOrdersAddMergeList',
  /** None is left. */
  gone: 'MobileDetailOption',
  /** One is left, so that the line of the form is an ordinary one. */
  single: 'MobileDetailOptionDismiss',
  /** What that one holds, by columns. */
  line: 'MobileManuPlanPreAddMingxiData',
} as const;

/** What the server has made of the lines. */
export interface MergedLine extends Partial<Record<'num1' | 'listData' | 'listIds' | 'pIds', Cell>> {
  /** The place of the line in the form. */
  rowIndex?: number;
}

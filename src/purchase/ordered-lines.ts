/** The lines of orders that a scanned product may have come for. */
import type { OfferedKind, OfferedLine } from '@/editor/line-choice';

export interface OrderedLine extends OfferedLine {
  orderDetailId?: string | number;
  /** The titles of the order and of the product. */
  Cgtitle?: string;
  ptitle?: string;
  Num?: string | number;
}

export const orderedLines: OfferedKind = { name: 'Cgtitle', quantity: 'Num', facts: [['', 'ptitle']] };

import type { Employee } from './staff.ts';
import type { Product } from './products.ts';
import type { ReceivedLine } from './receipts.ts';

/** A part of what was inspected, of one kind. */
export interface InspectedPart {
  quantity: number;
  /** Why it failed, and what is done with it; of what passed, nothing. */
  reasons: string;
  handling: string;
  serials: string;
}

/** An inspection of goods that a supplier has brought. */
export interface Inspection {
  id: number;
  code: string;
  title: string;
  product: Product;
  line: ReceivedLine;
  inspector: Employee;
  date: string;
  quantity: number;
  passed: number;
  failed: number;
  parts: InspectedPart[];
  /** Who has to agree to the result. */
  approver?: Employee;
}

export const inspectionCode = (date: string, id: number) =>
  `ZJ${date.replaceAll('-', '')}${String(id % 1000).padStart(3, '0')}`;

export const failureReasons = ['尺寸超差', '外观划伤', '包装破损', '性能不达标'];
export const handlings = ['退货', '让步接收', '返工', '报废'];
export const grades = ['一等品', '合格品', '等外品'];

import type { Employee } from './staff.ts';
import type { Product } from './products.ts';
import type { Receipt, ReceivedLine } from './receipts.ts';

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
  /** Who has to agree that some of what failed is taken, and how far that is. */
  approver?: Employee;
  approval?: '待审批' | '审批通过' | '审批退回';
}

export const inspectionCode = (date: string, id: number) =>
  `ZJ${date.replaceAll('-', '')}${String(id % 1000).padStart(3, '0')}`;

export const failureReasons = ['尺寸超差', '外观划伤', '包装破损', '性能不达标'];
export const handlings = ['退货', '让步接收', '返工', '报废'];
export const grades = ['一等品', '合格品', '等外品'];

/** How much has failed and is taken all the same, if a manager agrees. */
export const takenAsItIs = (parts: InspectedPart[]): number =>
  parts.reduce((sum, { handling, quantity }) => (handling === '让步接收' ? sum + quantity : sum), 0);

/** Of the last delivery, some goods have failed: one product is taken all the same, if a manager agrees. */
export function createInspections(
  receipts: Receipt[],
  inspector: Employee,
  approver: Employee,
): Inspection[] {
  const { date, lines } = receipts[receipts.length - 1]!;
  return lines.slice(0, 2).map((line, place) => {
    const { quantity } = line;
    const { product } = line.line;
    const failed = place && 1;
    const part = { reasons: '', handling: '', serials: '' };
    return {
      id: place + 1,
      code: inspectionCode(date, place + 1),
      title: `${product.title}来料质检`,
      product,
      line,
      inspector,
      date,
      quantity,
      passed: quantity - failed,
      failed,
      parts: [
        { ...part, quantity: quantity - failed },
        ...(failed
          ? [{ ...part, quantity: failed, reasons: failureReasons[1]!, handling: handlings[1]! }]
          : []),
      ],
      ...(failed && { approver, approval: '待审批' }),
    };
  });
}

export const english = {
  来料质检: 'Inspect goods',
  外观划伤: 'Scratches',
  包装破损: 'Damaged packing',
  性能不达标: 'Poor performance',
  让步接收: 'Accept as it is',
  一等品: 'First grade',
  合格品: 'Second grade',
  等外品: 'Below grade',
};

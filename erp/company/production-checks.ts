import { day } from './dates.ts';
import type { Employee } from './staff.ts';
import type { Process, WorkOrder } from './work-orders.ts';

/** What was found when a process, or a whole work order, was inspected. */
export interface ProductionCheck {
  id: number;
  code: string;
  order: WorkOrder;
  /** Missing where the work order as a whole was inspected. */
  process?: Process;
  inspector: Employee;
  date: string;
  sent: number;
  tested: number;
  passed: number;
  rework: number;
  scrap: number;
  remark: string;
  /** What was decided, once it was. */
  isApproved?: boolean;
}

export const checkCode = (id: number, date: string) =>
  `GJ${date.replaceAll('-', '')}${String(id).padStart(3, '0')}`;

/** One of each kind waits for its approval. */
export function createProductionChecks(orders: WorkOrder[], inspector: Employee): ProductionCheck[] {
  const check = (id: number, order: WorkOrder, process?: Process): ProductionCheck => ({
    id,
    code: checkCode(id, day(-id)),
    order,
    process,
    inspector,
    date: day(-id),
    sent: 20,
    tested: 20,
    passed: 18,
    rework: 1,
    scrap: 1,
    remark: '首件尺寸 < 公差上限，表面有轻微划痕',
  });
  return [check(1, orders[0]!, orders[0]!.processes[1]), check(2, orders[1]!)];
}

/** How orders are paid, how their invoices come, and how both are reconciled. */
import type { Field } from '../../src/shell/page-document.ts';
import type { SupplierPlans } from '../company/partners.ts';
import { select, tells } from '../framework/fields.ts';

export const plans = {
  payment: [
    { n: '一次付清', v: 1 },
    { n: '分期付款', v: 2 },
    { n: '对账生成', v: 6 },
  ],
  reconciliation: [
    { n: '按采购单对账', v: 4 },
    { n: '按票到对账', v: 8 },
  ],
  invoice: [
    { n: '货到收票', v: 1 },
    { n: '付款后收票', v: 2 },
    { n: '对账生成', v: 6 },
  ],
};

export const firstPlans: SupplierPlans = { payment: 1, reconciliation: 4, invoice: 1 };

/** The fields in which they are chosen. The client keeps them in step. */
export function planFields(
  names: Record<keyof SupplierPlans, string>,
  { payment, reconciliation, invoice } = firstPlans,
): Field[] {
  const isReconciled = payment === 6;
  return [
    select(
      names.payment,
      '付款计划',
      payment,
      plans.payment,
      tells('client:FyhkCallBack(4,true,"按采购单对账")'),
    ),
    select(names.reconciliation, '对账生成方式', reconciliation, plans.reconciliation, {
      ...tells('client:PayOutReconciliationTypeCallBack(true)'),
      visible: isReconciled,
      nshow: isReconciled,
    }),
    select(names.invoice, '收票计划', invoice, plans.invoice, tells('client:InvoicePlanCallBack()')),
  ];
}

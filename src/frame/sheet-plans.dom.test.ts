import { AxiosError } from 'axios';
import { beforeEach, expect, it, vi } from 'vitest';
import { completeForm, isIncomplete } from '@/document/form-changes';
import type { Field, FieldOption } from '@/shell/page-document';
import { field, lastCommand, openFakeBill, posted } from './fake-bill';
import { dropsInstalments, keepInstalments, SheetPlans } from './sheet-plans';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const names: Record<number, string> = { 1: '一次', 2: '分次', 4: '按单', 6: '对账生成', 8: '按票到对账' };
const select = (dbname: string, value: number | string, options: number[], more: Field = {}) =>
  field(dbname, value, {
    uitype: 'selectbox',
    text: names[Number(value)] ?? '',
    source: { options: options.map((v) => ({ n: names[v]!, v })) },
    ...more,
  });

const values = ({ source }: Field) => source!.options!.map(({ v }) => v);
const event = (procname: string) => ({ n: '', v: '', callback: [{ procname }] }) as FieldOption;

beforeEach(() => {
  openFakeBill();
  posted.mockReset().mockResolvedValue(undefined);
});

it.each<[command: string, fields: number[], after: unknown[]]>([
  // Payment, mode and receipt of invoices; then the options of mode and receipt, and what is shown and locked.
  ['FyhkCallBack(4,true,"按采购单对账")', [6, 8, 1], [6, 4, 1, [4, 8], [1, 2, 6], true, undefined]],
  ['FyhkCallBack(8,true)', [6, 4, 6], [6, 4, 1, [4, 8], [1, 2], true, undefined]],
  ['FyhkCallBack(4,true)', [1, 4, 2], [1, 4, 2, [4, 8], [1, 2, 6], false, undefined]],
  ['PayOutReconciliationTypeCallBack(true)', [6, 8, 6], [6, 8, 1, [4, 8], [1, 2], undefined, undefined]],
  ['InvoicePlanCallBack()', [1, 8, 6], [6, 4, 6, [4], [1, 2, 6], true, 'disabled']],
  ['InvoicePlanCallBack()', [6, 4, 2], [6, 4, 2, [4, 8], [1, 2, 6], undefined, 'editable']],
  ['alert(1)', [6, 4, 6], [6, 4, 6, [4, 8], [1, 2, 6], undefined, undefined]],
])('%s on %j', (command, [payment, mode, receipt], after) => {
  const fields = [
    select('fyhk', payment!, [1, 2, 6]),
    select('PayOutReconciliationType', mode!, [4, 8]),
    select('invoicePlan', receipt!, [1, 2, 6]),
  ];
  new SheetPlans(fields).listCallback(event(`client:${command}`));
  const [pays, reconciles, receives] = fields as [Field, Field, Field];
  const state = [pays.value, reconciles.value, receives.value, values(reconciles), values(receives)];
  expect([...state, reconciles.visible, pays.display]).toEqual(after);
});

it('offers receipt by reconciliation again only where that is allowed', () => {
  const receipt = select('invoicePlan', 1, [1]);
  const plans = new SheetPlans([select('PayOutReconciliationType', 4, [4]), receipt]);
  plans.listCallback(event('client:PayOutReconciliationTypeCallBack(false)'));
  expect(values(receipt)).toEqual([1]);
  plans.listCallback(event('client:PayOutReconciliationTypeCallBack(true)'));
  expect(receipt.source!.options![1]).toEqual({ n: '对账生成', v: 6 });
});

const collections = ['一次回款', '分期回款', '开票自动收款', '对账手动生成', '分期'].map((n, v) => ({
  n,
  v,
}));

function contract(payback: number, invoices: number, plan: string) {
  window.plan_source = { options: collections };
  const fields = [
    field('plan', 1, { text: plan, source: { options: collections } }),
    field('plan_hk', '', { visible: false }),
    field('paybackMode', payback),
    field('invoiceMode', invoices),
    field('CKAccModel', 1, { title: '对账方式', text: '按开票对账' }),
    field('invoicePlan', 3, {
      title: '开票计划',
      text: '对账手动生成',
      defvalue: 5,
      source: { options: [{ n: '一次开票', v: 5 }] },
    }),
  ];
  const named = (name: string) => fields.find(({ dbname }) => dbname === name)!;
  return { plans: new SheetPlans(fields), named };
}

const chosen = (dbname: string, n: string, procname = 'HandlePlanTypeCallBack') =>
  ({ ...event(procname), n, dbname }) as FieldOption;

it('instalments of a contract exclude a collection in detail, and clear what the server kept of them', () => {
  const { plans, named } = contract(2, 1, '分期回款');
  plans.listCallback(chosen('plan', '分期回款'));
  expect(lastCommand().url).toContain('MobilContract.ashx?del=1');
  expect([named('plan_hk').visible, named('CKAccModel').visible]).toEqual([true, false]);
  expect([named('paybackMode').discheckvalues, named('invoiceMode').discheckvalues]).toEqual(['2', '']);
  expect([named('invoicePlan').text, named('invoicePlan').value]).toEqual(['一次开票', 5]);
  expect(named('invoicePlan').hiddenOptions).toEqual(['对账手动生成']);

  plans.listCallback(chosen('plan', '对账手动生成'));
  expect([named('plan_hk').visible, named('CKAccModel').visible]).toEqual([false, true]);
  plans.listCallback(chosen('CKAccModel', '按出库对账'));
  expect(named('invoicePlan').hiddenOptions).toEqual([]);
  plans.listCallback(chosen('invoicePlan', '对账手动生成', 'InvoicePlanChanged'));
  expect(named('CKAccModel').hiddenOptions).toEqual(['按开票对账']);
});

it('the contract waits until the instalments before are gone, unless new ones were set', async () => {
  const { plans, named } = contract(2, 1, '分期回款');
  const choose = () => {
    Object.assign(named('plan_hk'), { value: '已设置', text: '按合同分期' });
    plans.listCallback(chosen('plan', '分期回款'));
  };
  let lose!: (failure: Error) => void;
  posted.mockReturnValueOnce(new Promise((_, reject) => (lose = reject)));
  choose();
  expect(named('plan_hk')).toMatchObject({ value: '', text: '' });
  expect([dropsInstalments(), isIncomplete()]).toEqual([true, true]);
  lose(new AxiosError());
  await vi.waitFor(() => expect(dropsInstalments()).toBe(false));
  await completeForm();
  expect([posted.mock.calls.length, isIncomplete()]).toEqual([2, false]);

  posted.mockRejectedValueOnce(new AxiosError());
  choose();
  await vi.waitFor(() => expect(dropsInstalments()).toBe(false));
  keepInstalments();
  await completeForm();
  expect(posted).toHaveBeenCalledTimes(3);

  // A server that fails each time doesn't hold the contract.
  posted.mockRejectedValue(new AxiosError('500', undefined, undefined, undefined, { status: 500 } as never));
  choose();
  expect(await completeForm()).toBe(true);
});

it.each<[by: string, text: string, payback: number, invoices: number, plan: string, after: unknown[]]>([
  ['paybackMode', '明细', 2, 0, '分期回款', ['一次回款', [0, 2, 3], undefined, undefined]],
  ['paybackMode', '明细', 2, 1, '开票自动收款', ['开票自动收款', [0, 3], undefined, '1']],
  ['paybackMode', '汇总', 1, 1, '一次回款', ['一次回款', [0, 1, 2, 3, 4], undefined, '']],
  ['invoiceMode', '汇总', 2, 1, '分期回款', ['一次回款', [0, 3], undefined, undefined]],
  ['invoiceMode', '明细', 1, 2, '一次回款', ['一次回款', [0, 1, 2, 3, 4], '', undefined]],
])('%s %s leaves the plans that go with it', (by, text, payback, invoices, plan, after) => {
  const { plans, named } = contract(payback, invoices, plan);
  plans.paybackModeChange({ dbname: by, n: text, v: 0 });
  const [disabledPayback, disabledInvoices] = ['paybackMode', 'invoiceMode'].map(
    (name) => named(name).discheckvalues,
  );
  expect([named('plan').text, values(named('plan')), disabledPayback, disabledInvoices]).toEqual(after);
});

it('shows the amount of advance receipts while they are used', () => {
  const amount = field('payBackPreDeuMoney', 0);
  const box = { callback: [{ procname: 'client:HandlePayBackPreCallBack()' }] };
  for (const checked of [true, false]) {
    new SheetPlans([amount]).checkOptionChange({ checked }, box);
    expect(amount.visible).toBe(checked);
  }
});

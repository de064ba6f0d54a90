import { beforeEach, expect, test, vi } from 'vitest';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { EditorPage } from '@/editor/editor-page';
import { openEditor } from '@/editor/fake-editor';
import type { Field } from '@/shell/page-document';
import { privateScript } from '@/shell/private-script';
import { post } from '@/shell/requests';
import { supplierForm } from './supplier-form';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

let page: EditorPage;
const field = (name: string) => fieldNamed(fieldsOf(page.bill.groups), name)!;
const values = (name: string) => field(name).source!.options!.map(({ v }) => v);

const select = (dbname: string, value: number, ...options: number[]): Field => ({
  dbname,
  uitype: 'selectbox',
  value,
  source: { options: options.map((v) => ({ n: `${v}`, v })) },
});

function open(keepsMode: boolean): void {
  const fields = [
    { dbname: 'name', value: '岫川ABC公司' },
    { dbname: 'pym', value: '' },
    select('payoutMode', 1, 1, 2, 6),
    select('payOutReconciliationType', 5, 5, 4, 8),
    select('invoiceMode', 6, 1, 2, 6),
  ];
  page = openEditor({ groups: [{ fields }] }, { script: () => privateScript(supplierForm({ keepsMode })) });
}

function choose(name: string, value: number, command: string): void {
  field(name).value = value;
  void page.listCallback({ dbname: name, callback: { procname: `client:${command}` } });
}

beforeEach(() => vi.unstubAllGlobals());

test('the plans of payment and invoices keep to each other', () => {
  open(true);
  choose('payoutMode', 6, 'FyhkCallBack(4,true,"按采购单对账")');
  expect(field('payOutReconciliationType')).toMatchObject({ value: 4, visible: true });
  choose('payOutReconciliationType', 8, 'PayOutReconciliationTypeCallBack(true)');
  expect([values('invoiceMode'), field('invoiceMode').value]).toEqual([[1, 2], 1]);
  for (const _ of '12') choose('payoutMode', 1, 'FyhkCallBack(4,true)');
  expect([values('invoiceMode'), field('payOutReconciliationType').visible]).toEqual([[1, 2, 6], false]);
  choose('invoiceMode', 6, 'InvoicePlanCallBack()');
  expect(field('payoutMode')).toMatchObject({ value: 6, display: 'disabled' });
  expect(values('payOutReconciliationType')).toEqual([5, 4]);
  choose('invoiceMode', 1, 'InvoicePlanCallBack()');
  expect([field('payoutMode').display, values('payOutReconciliationType')]).toEqual(['editable', [5, 4, 8]]);

  open(false);
  choose('payoutMode', 6, 'FyhkCallBack(4,true)');
  expect(field('payOutReconciliationType').value).toBe(5);
});

test('the name gives the code, and other events go to the server', async () => {
  open(true);
  page.sumvUpdate({ ...field('name'), callback: [{ procname: 'client:getPYM()' }] });
  await vi.waitFor(() => expect(field('pym').value).toBe('XCABCGS'));
  expect(post).not.toHaveBeenCalled();
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} } as never);
  page.sumvUpdate({ ...field('name'), callback: [{ procname: 'NameChange' }] });
  await vi.waitFor(() => expect(post).toHaveBeenCalledOnce());
});

import { beforeEach, expect, test, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import { installList } from '@/list/list';
import { openFakePage } from '@/shell/fake-page';
import { lastRequest } from '@/shell/fake-post';
import { post } from '@/shell/requests';
import { InvoicePicker } from './invoice-picker';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));
beforeEach(() => void vi.mocked(post).mockReset());

const groups = [
  {
    name: 'a',
    amount: 3.3,
    invoices: [
      { id: 1, amount: 1.1 },
      { id: 2, amount: 2.2 },
    ],
  },
  { name: 'b', amount: 4, invoices: [{ id: 3, amount: 4 }] },
];

function open(given: unknown = groups): InvoicePicker {
  const url = 'http://erp/SYSN/InvoiceSelect.ashx?Bxid=12';
  const report = { title: '选择发票', sstabs: [{ url: JSON.stringify(given) }] };
  const body = { model: 'report', action: 'init', report };
  openFakePage({ qvml: { header: { moneybit: 2 }, body, url }, url }, { hosturl: 'http://erp/sysa' });
  installDocumentHelpers();
  installList(new InvoicePicker(), { render: () => null }, {});
  window.onPageLoad!();
  return window.newApp as unknown as InvoicePicker;
}

test('invoices are ticked one by one, by the group, or all together', () => {
  const page = open();
  const [first, second] = page.invoiceGroups;
  const state = () => [page.selectNum, first!.checked, second!.checked, page.isAllSel];
  expect(state()).toEqual([0, false, false, false]);
  page.liClick(first!.invoices[0]!);
  expect(state()).toEqual(['1.10', false, false, false]);
  page.groupClick(first!);
  expect(state()).toEqual(['3.30', true, false, false]);
  page.groupClick(second!);
  expect(state()).toEqual(['7.30', true, true, true]);
  page.selectAllData();
  expect(state()).toEqual(['0.00', false, false, false]);
  expect(post).not.toHaveBeenCalled();
});

test('what is ticked stays when other pages have changed something', async () => {
  const page = open();
  page.liClick(page.invoiceGroups[0]!.invoices[0]!);
  for (const { msgid, fun } of app.MessagePoll.__evmsgfunStruct)
    if (msgid.includes('Refresh')) fun(null as never);
  await new Promise((resolve) => setTimeout(resolve));
  expect([page.selectNum, vi.mocked(post).mock.calls.length]).toEqual(['1.10', 0]);
});

test('the chosen ones become lines of the claim; a reload starts anew', async () => {
  const page = open();
  page.selectAllData();
  const handled = (ui.CQVMLPageHandle = vi.fn(async () => true));
  const close = vi.spyOn(ui, 'close');
  // What is no answer leaves the choice as it is.
  vi.mocked(post).mockResolvedValueOnce('<h1>404</h1>' as never);
  await page.save();
  expect([close.mock.calls.length, page.isAllSel]).toEqual([0, true]);
  vi.mocked(post).mockResolvedValueOnce({ header: {}, body: {} });
  await page.save();
  const url =
    'http://erp/SYSN/uview/finace/Pages/MobilePhone/Expenses/Reimbursement/ListAdd.ashx?Bxid=12&ids=1,2,3';
  expect(handled).toHaveBeenCalledWith(expect.anything(), url);

  vi.mocked(post).mockResolvedValueOnce(groups.slice(1));
  await page.pullUp();
  expect([page.selectNum, page.invoiceGroups.length]).toEqual(['0.00', 1]);
  const { cmdkey, pairs } = lastRequest();
  expect([cmdkey, pairs.map(([name]) => name)]).toEqual([
    'refresh',
    ['ClientHostUrl', '', 'searchKey', 'pageindex'],
  ]);

  // A search that fails leaves what is there.
  vi.mocked(post).mockRejectedValueOnce(new Error('lost'));
  await page.search('酒店');
  expect([page.loadState, page.invoiceGroups.length]).toEqual(['there', 1]);
});

test('as long as nothing is claimed, the box for all ticks everything', () => {
  const page = open([
    {
      name: 'a',
      amount: 3,
      invoices: [
        { id: 1, amount: 0 },
        { id: 2, amount: '3' },
      ],
    },
    { invoices: null },
  ]);
  page.liClick(page.invoiceGroups[0]!.invoices[0]!);
  expect([page.isAllSel, page.selectNum]).toEqual([false, '0.00']);
  page.selectAllData();
  expect([page.isAllSel, page.selectNum]).toEqual([true, '3.00']);
  page.groupClick(page.invoiceGroups[0]!);
  expect([page.isAllSel, page.selectNum]).toEqual([false, '0.00']);
});

test.each([
  ['不合格', 'success'],
  ['审批通过', 'success'],
  ['审批中', 'ing'],
  ['无需审批', 'noneed'],
  ['报废', 'failed'],
  ['', ''],
])('the status %s has the class "%s"', (status, name) => expect(open().testStatus(status)).toBe(name));

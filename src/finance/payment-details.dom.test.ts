import { beforeEach, expect, test, vi } from 'vitest';
import { lastRequest, valueOf } from '@/shell/fake-post';
import type { Field, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { ExpensePage } from './expense-page';
import { detailGroup, openEditor } from '@/editor/fake-editor';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));
const posted = vi.mocked(post);
beforeEach(() => posted.mockReset().mockResolvedValue({ header: {}, body: {} }));

const open = (...fields: Field[]) =>
  openEditor(
    {
      groups: [
        { title: 'a', visible: true, fields },
        detailGroup({ id: {}, PaybackIds: {}, Bz: {} }, [
          ['1', '7', 'x'],
          ['2', '8&9', 'x'],
        ]),
      ],
    },
    { page: new ExpensePage() },
  ) as ExpensePage;

test.each<[field: Field, address: string]>([
  [
    { dbname: 'AdvancesRecDetail' },
    'AdvanceList.ashx?PaybackIds={@PaybackIds}&Company=A%26B%3D&AdvancesRecSaveInfo={@AdvancesRecSaveInfo}&Bz=',
  ],
  [
    { dbname: 'ProductDetail', value: 'a=1&b=2', operationPosition: 1 } as Field,
    'ProductList.ashx?PaybackTypes={@PaybackTypes}&PaybackIds=8%269&PaybackMode={@PaybackMode}&Ord={@Ord}&a=1&b=2',
  ],
])('%j leads to its list, which knows the payment', async (field, address) => {
  await open({ dbname: 'Company', value: 'A&B=' }, { dbname: 'Bz', value: '' }).editPayDetail(field);
  const folder = 'http://erp/sysn/uview/finace/Pages/MobilePhone/Payback/PaybackSure/MobilePayBackSure';
  expect(posted.mock.lastCall![0]).toBe(folder + address);
});

test('ticked kinds of payment are told in their order; the server may refuse one', async () => {
  const field: Field = {
    dbname: 'PaybackType',
    callback: [{ procname: 'PaybackTypeChangeCallBack' }],
  };
  const page = open(field);
  const shown = page.bill.groups![0]!.fields[0]!;
  const options = [1, 2, 3].map((v) => ({ v, n: `n${v}`, checked: v !== 2 }));
  await page.checkOptionChange(options[0]!, shown, options);
  expect(valueOf('PaybackType')).toBe('1,3');
  expect(window.selectIndex).toBe(1);

  options.forEach((option) => (option.checked = false));
  posted.mockRejectedValueOnce('no');
  await page.checkOptionChange(options[2]!, shown, options);
  expect(valueOf('PaybackType')).toBe('');
  expect(options.map(({ checked }) => checked)).toEqual([false, false, true]);
});

test('a chosen address is told with its row; chosen keepers count for every row', async () => {
  const keeper = { dbname: 'OutkuPerson', display: 'editable', uitype: 'textbox' };
  const lines = detailGroup({ id: {}, OutkuPerson: keeper }, [['1', '4'], null as never, ['2', '']]);
  const others = detailGroup({ id: {} }, [['9']], { dbname: 'others' });
  const page = openEditor({ groups: [lines, { ...others, title: '其他' }] });
  page.kuoutperson('5,6');
  expect(Bill.GetLvwData(page.lvwData.listview!)).not.toContain('4');
  expect(page.lvwData.listview!.rows.filter(Boolean).map((row) => row[1])).toEqual(['5,6', '5,6']);

  posted.mockResolvedValueOnce({ header: {}, body: { callback: {} } } as PageDocument);
  await page.addressCallback({ dbname: 'ShipAddressID', rows: [3, 'A', null] });
  expect(lastRequest()).toMatchObject({
    cmdtxt: 'OnAddressRefresh',
    values: { addressRefreshEventbox: '3,A,' },
  });
  expect([page.hasShipAddress, page.hasAddress]).toEqual([true, false]);
});

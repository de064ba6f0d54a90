import { expect, test, vi } from 'vitest';
import { lastRequest } from '@/shell/fake-post';
import type { Field } from '@/shell/page-document';
import { openDetail, posted } from './fake-detail';

vi.mock('@/shell/requests', async (load) => ({ ...(await load<object>()), post: vi.fn() }));

const lines = (): Field => ({
  type: 'listview',
  source: { table: { cols: [{ id: 'ord' }, { id: 'money1' }], rows: [[7, '5']] } } as Field['source'],
});
const order = () => ({
  caption: '采购详情',
  value: 3,
  groups: [
    { title: '基本信息', fields: [{ caption: '优惠后总额', dbname: 'cateid', value: 9, text: '8' }] },
    { title: '产品明细', fields: [lines()] },
  ],
});
const answer = (...excesslist: object[]) => ({ header: {}, body: { json: { excesslist } } });

/** The texts of the total and of the line, less the tags. */
async function noted(...budgets: object[]): Promise<string[]> {
  posted.mockResolvedValueOnce(answer(...budgets));
  const { page } = openDetail(order());
  await vi.waitFor(() => expect(posted).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve));
  const [base, details] = page.bill.groups!;
  const cell = (details!.fields[0]!.source!.table as { rows: unknown[][] }).rows[0]![1];
  const texts = [base!.fields[0]!.text, cell].map(String);
  return texts.map((text) => text.replace(/<span style="color:#999999">(.*?)<\/span>/g, '[$1]'));
}

const total = { id: -1, bzname: '元', residuemoney: -100, residuenum: -2, inputtype: 2 };
const line = { ...total, id: 7 };

test.each<[what: string, budgets: object[], texts: string[]]>([
  ['money', [total], ['8 [(剩余预算：元 -100.00)]', '5']],
  ['money without a currency', [{ ...total, bzname: null }], ['8 [(剩余预算： -100.00)]', '5']],
  ['a quantity', [{ ...line, residuemoney: 0 }], ['8', '5[(剩余预算数量：-2.00)]']],
  ['no quantity of other kinds', [{ ...line, residuemoney: 0, inputtype: 1 }], ['8', '5']],
  ['nothing that is rounded to zero', [{ ...total, residuemoney: -0.001, inputtype: 1 }], ['8', '5']],
  ['nothing of other lines', [{ ...line, id: 8 }], ['8', '5']],
  [
    'both',
    [total, line],
    [
      '8 [(剩余预算：元 -100.00];[剩余预算数量][： -2.00)]',
      '5 [(剩余预算：元 -100.00;][剩余预算数量][：-2.00)]',
    ],
  ],
  [
    'a kind of purchase, for the order',
    [{ ...line, controlbillparam: '采购分类', bzname: '<img>' }],
    ['8 [(剩余预算：&#60;img&#62; -100.00)]', '5'],
  ],
])('an overdrawn budget notes %s', async (_, budgets, texts) => {
  expect(await noted(...budgets)).toEqual(texts);
  const { url, cmdkey, pairs } = lastRequest();
  expect(url).toBe('http://erp/SYSN/uview/buy/caigou/GetBudgetMoney.ashx?');
  const names = pairs.map(([name]) => name);
  expect([cmdkey, names.slice(-2), names.includes('cateid')]).toEqual([
    'BudgetMoney',
    ['cgOrd', '__msgid'],
    false,
  ]);
});

test('notes for a document that was replaced are dropped', async () => {
  const late = new Promise((resolve) => setTimeout(resolve, 10, answer(total)));
  posted.mockReturnValueOnce(late);
  const { page } = openDetail(order());
  posted.mockResolvedValueOnce(answer());
  page.pageReady({ header: {}, body: { bill: order() } });
  await late;
  await new Promise((resolve) => setTimeout(resolve));
  expect(page.bill.groups![0]!.fields[0]!.text).toBe('8');
});

import { expect, it, vi } from 'vitest';
import { installDocumentHelpers } from '@/document/document';
import type { SerialData } from '@/fields/serial-numbers';
import { openFakePage } from '@/shell/fake-page';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { SerialPage } from './serial-page';
import { SerialPicker } from './serial-picker';
import { SurplusPage } from './surplus-page';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const answers = (answer: object) => vi.mocked(post).mockResolvedValueOnce(answer as PageDocument);

/** Opens a page for a field; what it says and answers is recorded. */
function open<Page extends SerialPage>(Kind: new () => Page, data: Partial<SerialData>, xlhUrl?: string) {
  const serialData = { cbName: 'xlh_1', isCheck: true, ...data };
  openFakePage({ qvml: { header: {}, body: { bill: { serialData } } } as PageDocument, xlhUrl } as object);
  installDocumentHelpers();
  const said: unknown[] = [];
  ui.toast = (text) => void said.push(text);
  ui.close = () => void said.push('closed');
  app.sendMessage = (name, text) => void (name === 'xlh_1' && said.push({ answer: text }));
  const page = new Kind();
  page.start();
  return { page, said };
}

it('as many serial numbers are put together as the quantity says, none twice', async () => {
  const { page, said } = open(SerialPicker, { value: 'S1', num: '3.00' });
  page.take('S1');
  page.take('S'.repeat(51));
  page.take('S2');
  await page.confirm();
  expect(said.splice(0)).toEqual([
    '已存在相同的序列号',
    '序列号超长',
    '存在序列号个数【2】和数量【3.00】不相等',
  ]);
  page.take('S3');
  page.take('S4');
  await page.confirm();
  expect(said).toEqual(['序列号数量不可超过编辑数量', { answer: 'S1,S2,S3' }, 'closed']);
});

it('the numbers count once the server has taken them', async () => {
  const { page, said } = open(SerialPicker, { value: 'S1', num: 1 }, 'http://erp/app/sysn/Xlh.ashx');
  vi.mocked(post).mockRejectedValueOnce(new Error('offline'));
  await page.confirm();
  answers({ body: { callback: { scripttext: 'ui.toast("S1 已出库")' } } });
  await page.confirm();
  answers({ body: {} });
  await page.confirm();
  expect(said.splice(0)).toEqual(['S1 已出库', '访问不太顺畅，请稍后再试']);
  answers({ body: { callback: { scripttext: 'window.onSaveXlhData()' } } });
  await page.confirm();
  expect(said).toContainEqual({ answer: 'S1' });
});

it('a surplus gets numbers, of a shortage some are taken away, and neither is only shown', () => {
  const surplus = open(SurplusPage, { value: '{"SerialNumbers":"S1"}', num: 2, pandianSatus: 1 });
  for (const number of ['S2', 'S3']) surplus.page.take(number);
  expect(surplus.page.entries.map((entry) => surplus.page.canRemove(entry))).toEqual([false, true]);
  surplus.page.confirm();
  expect(surplus.said).toEqual(['序列号数量不可超过盘盈数量', { answer: 'S1,S2' }, 'closed']);

  const { page, said } = open(SurplusPage, { value: 'S1,S2', num: -1, pandianSatus: -1 });
  page.entries[0]!.isTicked = false;
  page.confirm();
  expect(said).toEqual([{ answer: 'S2' }, 'closed']);
  expect(open(SurplusPage, { value: 'S1', num: 0, pandianSatus: 0 }).page.canConfirm).toBe(false);
});

import { AxiosError } from 'axios';
import { beforeEach, expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { scanItem } from './item-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const take = async (code: string) => app.sendMessage('answer', code);
const LoadBillScanfBox = vi.fn();
beforeEach(() => {
  openFakePage({ url: 'http://erp/a.ashx' }, { hosturl: 'http://erp/sysa' });
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox.mockReset());
});

test('one camera opens, however often it is asked for; the form waits for what was scanned', async () => {
  const found = vi.fn();
  app.addMessageEvent('answer', (item) => app.sendMessage('field', item));
  app.addMessageEvent('field', found);
  await Promise.all([scanItem('http://erp/b.ashx', take), scanItem('http://erp/c.ashx', take)]);
  expect(LoadBillScanfBox).toHaveBeenCalledOnce();

  LoadBillScanfBox.mock.lastCall![1]('C1');
  expect(await completeForm()).toBe(true);
  expect(found).toHaveBeenCalledWith('C1');
});

test('a save that has waited for a code in vain asks again, unless something else was chosen since', async () => {
  const lose = vi.fn().mockRejectedValue(new AxiosError());
  const isOpen = vi.fn().mockReturnValueOnce(true);
  await scanItem('http://erp/b.ashx', lose, isOpen);
  LoadBillScanfBox.mock.lastCall![1]('C1');
  for (const times of [2, 3]) expect([await completeForm(), lose.mock.calls.length]).toEqual([false, times]);
  expect([await completeForm(), lose.mock.calls.length]).toEqual([true, 3]);
});

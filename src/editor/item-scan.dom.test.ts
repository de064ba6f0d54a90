import { expect, test, vi } from 'vitest';
import { completeForm } from '@/document/form-changes';
import { openFakePage } from '@/shell/fake-page';
import { post } from '@/shell/requests';
import { scanItem } from './item-scan';

vi.mock('@/shell/requests', async (original) => ({ ...(await original<object>()), post: vi.fn() }));

const take = async (code: string) => app.sendMessage('answer', code);

test('one camera opens, however often it is asked for; the form waits for what was scanned', async () => {
  openFakePage({ url: 'http://erp/a.ashx' }, { hosturl: 'http://erp/sysa' });
  vi.mocked(post).mockResolvedValue({ header: {}, body: {} });
  const LoadBillScanfBox = vi.fn();
  vi.stubGlobal('LoadBillScanfBox', LoadBillScanfBox);
  const found = vi.fn();
  app.addMessageEvent('answer', (item) => app.sendMessage('field', item));
  app.addMessageEvent('field', found);
  await Promise.all([scanItem('http://erp/b.ashx', take), scanItem('http://erp/c.ashx', take)]);
  expect(LoadBillScanfBox).toHaveBeenCalledOnce();

  LoadBillScanfBox.mock.lastCall![1]('C1');
  expect(await completeForm()).toBe(true);
  expect(found).toHaveBeenCalledWith('C1');
});

/** Scans something for a field, such as a warehouse or a person. The page of the scan says what each code stands for. */
import { storedHostUrl } from '@/shell/addresses';
import { stored } from '@/shell/native';
import { postForDocument, scanTask } from './scan-posts';

export async function scanItem(url: string, take: (code: string) => Promise<unknown>): Promise<void> {
  if (!storedHostUrl()) return;
  const datas = [
    { id: 'ClientHostUrl', val: storedHostUrl() },
    { id: '__RealDomJSON', val: '' },
  ];
  const envelope = { model: 'bill', action: 'init', datas, session: stored('session') };
  // The user has been told of a failure by then, here and below.
  const document = await scanTask(() => postForDocument(url, envelope)).catch(() => undefined);
  if (!document) return;
  window.LoadBillScanfBox(document, (code) => {
    if (code) void scanTask(() => take(code)).catch(() => {});
  });
}

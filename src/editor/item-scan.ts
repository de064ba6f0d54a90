/** Scans something for a field, such as a warehouse or a person. The page of the scan says what each code stands for. */
import { completeChange, forgetChange } from '@/document/form-changes';
import { onTap } from '@/frame/commands';
import { storedHostUrl } from '@/shell/addresses';
import { stored } from '@/shell/native';
import { postForDocument, scanTask } from './scan-posts';

const SCANNED = 'scanned item';

type Take = (code: string) => Promise<unknown>;

/** `isOpen` says whether the field still waits for what was scanned: nobody has chosen something else since. */
export async function scanItem(url: string, take: Take, isOpen = () => false): Promise<void> {
  if (!storedHostUrl()) return;
  const datas = [
    { id: 'ClientHostUrl', val: storedHostUrl() },
    { id: '__RealDomJSON', val: '' },
  ];
  const envelope = { model: 'bill', action: 'init', datas, session: stored('session') };
  // The user has been told of a failure by then, here and below. Another tap meanwhile opens no second camera.
  const document = await onTap(() => scanTask(() => postForDocument(url, envelope)).catch(() => undefined));
  if (!document) return;
  window.LoadBillScanfBox(document, (code) => {
    if (code) void bringItem(() => take(code), isOpen);
  });
}

/**
 * The form isn't posted before its field has what was scanned. After a failure, the user scans again or chooses; a save that
 * has waited in vain asks again.
 */
async function bringItem(take: () => Promise<unknown>, isOpen: () => boolean): Promise<void> {
  let times = 0;
  const bring = async () => {
    await take();
    // It comes as a message, which the private script hands on as another.
    app.MessagePoll.TryRecSystemMessage();
    app.MessagePoll.TryRecSystemMessage();
  };
  await completeChange(SCANNED, async () => {
    times += 1;
    if (times < 3 || isOpen()) await scanTask(bring);
  });
  if (times === 1) forgetChange(SCANNED);
}

/** Codes that the page over the camera hands to a form below, one for each time it opens. */
import { LinesBefore } from '@/editor/lines-before';
import { askAboutCode } from '@/editor/scan-posts';
import { scannedCodes } from '@/editor/scanned-codes';
import { applicationRoot } from '@/shell/addresses';
import { form } from '@/editor/editor-script';

const ADD = 'SYSN/json/store/kuin/add.ashx';

/** Has the server add the product of each code to the lines. */
export function takeAppliedCodes(isWanted = () => true): void {
  const codes = scannedCodes(async (code) => {
    const before = new LinesBefore();
    const { body } = await askAboutCode(applicationRoot() + ADD, code);
    const { newbill, layouts } = body?.callback ?? {};
    if (newbill?.groups) before.update(newbill.groups, body!.callback);
    if (layouts) form().updateBillDatasUi(layouts);
  });
  const send = (code: string) => void codes.send(code, () => send(code));
  app.addMessageEvent<string>('kuinApply', (code) => {
    if (code && window.newApp && isWanted()) send(code);
  });
}

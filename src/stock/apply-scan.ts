/** Codes that the page over the camera hands to a form below, one for each time it opens. */
import { CodeDelivery } from '@/editor/code-delivery';
import { form } from '@/editor/editor-script';
import { ScanLines } from '@/editor/scan-lines';
import { askAboutCode } from '@/editor/scan-posts';
import { applicationRoot } from '@/shell/addresses';

const ADD = 'SYSN/json/store/kuin/add.ashx';
const APPLIED = 'kuinApply';

/** Has the server add the product of each code to the lines. */
export function takeAppliedCodes(isWanted = () => true): void {
  const lines = new ScanLines();
  const delivery = new CodeDelivery(async (code) => {
    // It is known by now what has become of the code before.
    lines.forget();
    const before = lines.note();
    const { body } = await askAboutCode(applicationRoot() + ADD, code);
    const { newbill, layouts } = body?.callback ?? {};
    if (newbill?.groups) before.update(newbill.groups, body!.callback);
    if (layouts) form().updateBillDatasUi(layouts);
  }, lines);
  delivery.codes.hold = APPLIED;
  const send = (code: string) => void delivery.send(code, () => send(code));
  app.addMessageEvent<string>(APPLIED, (code) => {
    if (code && window.newApp && isWanted()) send(code);
  });
}

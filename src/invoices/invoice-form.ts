/** The form for an invoice of the folder. What the server has read in a picture is there to be checked. */
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { callbackOf, tellServer } from '@/document/questions';
import { type EditorScript, form } from '@/editor/editor-script';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { captureKey, captures } from './capture-kinds';

/** Notes how the invoice has come. The next one that is opened has been entered by hand, unless the folder says more. */
function takeCapture(): void {
  const place = captures.byPicture.findIndex((capture) => capture === stored(captureKey));
  for (const field of fieldsOf(form().bill.groups)) {
    if (field.dbname === 'fromDeviceType') field.value = place < 0 ? '2' : String(place);
  }
  if (place < 0) return;
  ui.toast(t('识别成功，请检查修正'));
  store(captureKey, captures.byHand);
}

/** Takes the fields that an answer brings anew, and tells whether there were any. */
function takeFields(answer: PageDocument | string): boolean {
  const callback = callbackOf(answer);
  if (!callback?.newbill?.groups) return false;
  window.dealPageData(callback);
  return true;
}

export const invoiceForm = (): EditorScript => ({
  hooks: {
    LoadZdyInfo: takeCapture,
    /** The invoice has been saved, and the form is there for the next one. */
    dealSavePageData(answer) {
      if (takeFields(answer)) takeCapture();
    },
    sumData(field) {
      const event = field && eventName(field);
      if (event)
        void tellServer({ event, command: ['Bill', 'init', 'SYSBillFieldCallBack', event] }, takeFields);
    },
  },
  commands: {
    SVR_ShowRightBottomInfo: (field: string, text: string) => app.sendMessage(field, text),
    /** The folder takes the picture of the next invoice. */
    dealType: (capture: string) => app.sendMessage('dealDialogMessage', capture),
  },
});

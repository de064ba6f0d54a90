/** Sets the document helpers up in a page. Entry files of pages that show bills call this after `installShell`. */
import { registerFormulas } from '@/shell/commands';
import { approveConfirm } from './approve-notice';
import { actionReflect, billValueMembers, getPostDatas } from './bill-values';
import { mxFeildChangeCallback, updateMxCallData } from './cell-callback';
import { addBillLayer } from './commit-layer';
import { defaultHooks, rowCommands } from './default-hooks';
import { checkMembers, commitBillVeriffields } from './field-checks';
import { doFieldCallBack } from './field-callback';
import { GetJSON } from './get-json';
import { layoutMembers } from './layout-commands';
import { numberMembers, NumberToFixed, pagePlaces } from './numbers';
import { salesFormulas, salesFunctions } from './sales-discount';
import { textEncoder } from './text-encoder';

export function installDocumentHelpers(): void {
  window.Bill = {} as BillMembers;
  Object.assign(Bill, numberMembers, billValueMembers, checkMembers);
  Object.assign(app, { actionReflect, getPostDatas, GetJSON, NumberToFixed });
  Object.assign(window, { app1: textEncoder, commitBillVeriffields, addBillLayer });

  Object.assign(Bill, layoutMembers, rowCommands, { doFieldCallBack });
  Object.assign(ui, { approveConfirm });
  Object.assign(window, defaultHooks, salesFunctions, { mxFeildChangeCallback, updateMxCallData });
  registerFormulas(salesFormulas);
  document.addEventListener('plusready', () => (Bill.dot = pagePlaces()), { once: true });
}

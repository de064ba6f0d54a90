/** The form on which products are planned before their production is ordered. */
import { fieldsOf } from '@/document/form-fields';
import { writeEntry } from '@/document/line-formulas';
import { refreshEnvelope } from '@/document/lines-refresh';
import { fixedDecimals } from '@/document/numbers';
import { titleHolds } from '@/document/titles';
import { saveWithApprovers } from '@/editor/approver-save';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { isLinePage, lineHooks, takeSavedLines } from '@/editor/line-page';
import { openProductList } from '@/editor/row-adding';
import { postForDocument, scanTask } from '@/editor/scan-posts';
import { savingBar } from '@/frame/bottom-bar';
import { holdTaps, isBusy } from '@/frame/commands';
import type { ListView, PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';

const KIND = 'ManuPlanPrebill';
const LINE_SAVED = 'ManuPlanPrebillMingxiData';
const SCAN_PAGE = 'MobileManuPlanPreBillScan.ashx?fromtype=ManuPlanPreBill';

/** Quantities that are changed in steps come without their decimals. */
function writeSteppers({ headers, rows }: ListView): void {
  headers?.forEach(({ uitype, numbit }, column) => {
    if (uitype !== 'changenum') return;
    const places = Number(numbit) || Number(windowDocument()?.header.numberbit) || 0;
    for (const row of (rows ?? []).filter(Boolean)) {
      const quantity = Number(row[column] ?? '');
      if (!Number.isNaN(quantity)) row[column] = fixedDecimals(quantity, places);
    }
  });
}

function writeQuantities({ body }: PageDocument): void {
  for (const { listview } of fieldsOf(body?.callback?.newbill?.groups)) if (listview) writeSteppers(listview);
}

/** The server marks that products are being picked, before their list opens. */
async function pickProducts(): Promise<void> {
  if (isBusy()) return;
  const values = Bill.NetVerGetBillCBParams().set('childrefreshEventbox', 1);
  const mark = () => postForDocument(window.getvirurl(currentWindow()?.url), refreshEnvelope(values));
  // The user has been told of a failure by then.
  const answer = await holdTaps(() => scanTask(mark).catch(() => undefined));
  if (answer) await openProductList(form());
}

export function prePlanForm(): EditorScript {
  if (isLinePage()) return { hooks: lineHooks(LINE_SAVED) };

  const scan = new FormScan({
    fromtype: KIND,
    message: 'ManuPlanPrebillscan',
    page: 'MobileManuPlanPreAdd.ashx',
    codePage: SCAN_PAGE,
    opensPage: true,
  });
  takeSavedLines(LINE_SAVED, undefined, 'row');

  return {
    hooks: {
      loadScript() {
        scan.start(form());
        form().editCbName = KIND;
        if (!titleHolds(windowDocument()?.body.bill?.ui?.title, '明细')) {
          form().bottomTools = savingBar('选好了', { nums: '0', price: 0 });
        }
      },
      // The bar shows no amount while this is there.
      update() {},
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
      getIntoSdAdd: () => void pickProducts(),
      checkChangeNum: writeQuantities,
      handleFieldFormul: writeEntry,
      confirmSp: (choice) => void saveWithApprovers(choice),
    },
    commands: { AddScanfItem: () => scan.showLines() },
  };
}

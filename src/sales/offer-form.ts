/** Offers: quotations whose lines are priced by the server whenever they come back from their own page. */
import { titleHolds, titleOf } from '@/document/titles';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { hearOfLines, lineHooks } from '@/editor/line-page';
import { scanInto } from '@/editor/scan-list';
import { savingBar } from '@/frame/bottom-bar';
import type { Cell } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { lineOfOffer } from './offer-rules';
import { quotationPrices } from './quotation-prices';
import { OfferScan } from './quotation-scan';
import { rounding } from './rounding';

const LINE_SAVED = 'PricemobileofferbillMingxiData';

function wholeForm(): EditorScript {
  const scan = new FormScan({
    fromtype: 'priceofferbill',
    message: 'priceofferbillscan',
    cameraPage: () => 'PriceMobileBillScan.ashx?fromtype=priceofferbill',
    query: ['company', 'invoiceType', 'pnum', 'pmoney', 'pcount', 'plcount'],
    asksPlainly: true,
  });
  const { script, calls, ladder } = quotationPrices(lineOfOffer);
  hearOfLines(LINE_SAVED, ({ id, num1 }) =>
    ladder.request({
      kind: 'BillPriceDetailChangeQuantity',
      from: '0',
      row: id as Cell,
      quantity: num1 as Cell,
    }),
  );
  return {
    ...calls,
    hooks: {
      ...script.hooks,
      ...lineHooks(LINE_SAVED),
      ...rounding,
      loadScript() {
        scan.follow(form());
        const title = titleOf(windowDocument()?.body.bill);
        if (titleHolds(title, '明细') || titleHolds(title, '审批执行')) return;
        form().bottomTools = savingBar('去确认');
      },
      getIntoScanfPage: () => scan.openCamera(),
    },
  };
}

/** The server may lay the page of an offer over the camera, too. */
export const offerForm = (): EditorScript =>
  windowDocument()?.markCb ? scanInto(new OfferScan()) : wholeForm();

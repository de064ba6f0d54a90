/** Offers: quotations whose lines are priced by the server whenever they come back from their own page. */
import { cellContent } from '@/document/cells';
import { DetailLine } from '@/document/detail-rows';
import { readNumber } from '@/document/numbers';
import { titleHolds, titleOf } from '@/document/titles';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { hearOfLines, lineHooks, type LineValues, type SavedLine, takeLine } from '@/editor/line-page';
import { rounding } from '@/editor/rounding';
import { lineNumbered } from '@/editor/same-lines';
import { scanInto } from '@/editor/scan-list';
import { savingBar } from '@/frame/bottom-bar';
import type { Cell, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { LadderQuestion } from './ladder-price';
import { lineOfOffer } from './offer-rules';
import { quotationPrices } from './quotation-prices';
import { OfferScan } from './quotation-scan';

const LINE_SAVED = 'PricemobileofferbillMingxiData';

/** What the user sets the price of a piece with. */
const prices = ['price1', 'priceIncludeTax', 'discount', 'taxRate'];

/** What a page says of the columns of the form. It may write their names with other capitals. */
function byColumn({ headers }: ListView, saved: LineValues): LineValues {
  const names = new Map(Object.keys(saved).map((name) => [name.toLowerCase(), name]));
  // The form goes on knowing the line by the number that it has there.
  names.delete('id');
  const values: LineValues = {};
  for (const { dbname = '' } of headers) {
    const name = names.get(dbname.toLowerCase());
    if (name !== undefined) values[dbname] = saved[name];
  }
  return values;
}

const numberIn = (cell: unknown) => readNumber(cellContent(cell).value as string);

/**
 * Takes a line as its own page hands it back. The server's price doesn't count for it where the quantity is the same, or the
 * user has set the price.
 */
function takeOfferedLine({
  rowIndex,
  texts = {},
  ...saved
}: SavedLine): Pick<LadderQuestion, 'card' | 'isPriced'> {
  const { list, rows } = form().details;
  const row = rowIndex === undefined ? lineNumbered(list, 'id', saved.id) : rows[form().placeNow(rowIndex)];
  if (!list || !row) return {};
  const values = byColumn(list, saved);
  const line = new DetailLine(list.headers, row);
  const changed = Object.keys(values).filter((name) => numberIn(line.get(name)) !== numberIn(values[name]));
  const isChanged = (column: string) => changed.some((name) => name.toLowerCase() === column.toLowerCase());
  const isPriced = !isChanged('num1') || prices.some(isChanged);
  const card = takeLine(row, values, 'all', byColumn(list, texts));
  form().sumvUpdate();
  return { card, isPriced };
}

function wholeForm(): EditorScript {
  const scan = new FormScan({
    fromtype: 'priceofferbill',
    message: 'priceofferbillscan',
    cameraPage: () => 'PriceMobileBillScan.ashx?fromtype=priceofferbill',
    query: ['company', 'invoiceType', 'pnum', 'pmoney', 'pcount', 'plcount'],
    asksPlainly: true,
  });
  const { script, calls, ladder } = quotationPrices(lineOfOffer);
  hearOfLines(LINE_SAVED, (saved) => {
    const { id, num1 } = saved as Record<string, Cell>;
    const question = { row: id, quantity: num1, ...takeOfferedLine(saved) };
    ladder.request({ ...question, kind: 'BillPriceDetailChangeQuantity', from: '0' });
  });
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

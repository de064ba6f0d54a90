/** Quotations: the form on which one is written or approved, and the page of a single line. */
import { formValues } from '@/document/bill-values';
import { completeForm } from '@/document/form-changes';
import { refreshEnvelope } from '@/document/lines-refresh';
import { discountInSheet } from '@/document/sales-discount';
import { settle } from '@/document/seen-choices';
import { titleHolds, titleOf } from '@/document/titles';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { isLinePage, lineHooks, type LineValues, takeSavedLines } from '@/editor/line-page';
import { savingBar } from '@/frame/bottom-bar';
import { onTap } from '@/frame/commands';
import { postWithoutAsking } from '@/shell/consent';
import { holdToEnd } from '@/shell/leaving';
import { currentWindow, windowDocument } from '@/shell/surface';
import { customerPage } from './customer-scan';
import { quotationPrices } from './quotation-prices';

const SCAN_PAGE = 'PriceMobileBillScan.ashx?fromtype=pricebill';
const LINE_SAVED = 'PricebillMingxiData';
const kind = { fromtype: 'pricebill', message: 'pricebillscan' };
/** The time in which another page ends, or the last entry comes through. */
const ENDING = 500;

const isTitled = (word: string) => titleHolds(titleOf(windowDocument()?.body.bill), word);

/** The attributes of the unit follow the fields of their formulas, except those that the server fills in ("G..."). */
function withUnit(line: LineValues): LineValues {
  const text = line.commUnitAttr;
  if (typeof text !== 'string' || !text.includes('{')) return line;
  const attributes = JSON.parse(text) as { v?: LineValues };
  const values = attributes.v ?? {};
  for (const [key, value] of Object.entries(values)) {
    const entered = line[`formula_${key.split('_')[1]}`];
    if (entered !== undefined && !String(value).startsWith('G')) values[key] = entered;
  }
  return { ...line, commUnitAttr: JSON.stringify(attributes) };
}

function quotation(): EditorScript {
  const scan = new FormScan({
    ...kind,
    codePage: `${SCAN_PAGE}&company=&invoiceType=0`,
    cameraPage: () => customerPage(SCAN_PAGE),
    asksPlainly: true,
    ending: ENDING,
  });
  const { script, priceLine } = quotationPrices();
  takeSavedLines(LINE_SAVED, priceLine, 'all', withUnit);
  return {
    ...script,
    hooks: {
      ...script.hooks,
      // In the sheet that confirms a quotation, an amount keeps the rate that was entered.
      HandleYHDivFormul: (input) => discountInSheet(input, true),
      loadScript() {
        if (isTitled('审批执行')) return scan.follow(form());
        scan.start(form());
        form().bottomTools = savingBar('去确认');
      },
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
    },
    commands: {
      ...script.commands,
      AddScanfItem: () => scan.showLines(),
      HandleSaleType: () => window.HandleSaleType(),
    },
  };
}

function quotedLine(): EditorScript {
  const { script } = quotationPrices();
  const { productfinish: handBack } = lineHooks(LINE_SAVED, { takesFirst: true });

  /** The server learns the line, and then the form. */
  async function save(): Promise<void> {
    if (!(await settle(ENDING, completeForm))) return;
    await postWithoutAsking(window.getvirurl(currentWindow()?.url), refreshEnvelope(formValues()));
    handBack();
  }

  return {
    ...script,
    hooks: {
      ...script.hooks,
      loadScript: () => void Object.assign(form(), { fromtype: kind.fromtype, editCbName: kind.message }),
      // The user has been told of a failure by then.
      productfinish: () => void onTap(() => holdToEnd(save()).catch(console.warn)),
    },
  };
}

export const quotationForm = (): EditorScript =>
  isLinePage() || isTitled('明细') ? quotedLine() : quotation();

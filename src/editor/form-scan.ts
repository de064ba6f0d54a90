/**
 * Scanning into the detail list of a form. The server keeps the scanned lines: after each code the form fetches
 * them from there. Terminals post their codes from the form itself; on phones a scan page lies over the camera.
 */
import type { BillValues } from '@/document/bill-values';
import { undoesEntries } from '@/document/entered-since';
import { holdTaps, isBusy } from '@/frame/commands';
import { addressValue } from '@/shell/addresses';
import { latest } from '@/shell/latest';
import type { PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import type { ScanDocument } from '@/shell/scan-purposes';
import { receiveScans } from '@/shell/scanner';
import { currentWindow } from '@/shell/surface';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { postCode } from './scan-posts';

/** How the forms of one kind scan. */
export interface ScanForm {
  /** The kind, as scan page and product list know it. */
  fromtype: string;
  /** The window message on which the form fetches its lines. */
  message: string;
  /** The form's own server page, and the one that takes codes. */
  page: string;
  scanPage: string;
  /** The fields of the form that the scan page is opened with. */
  query: string[];
}

const REFRESH = 'OnScanfChildrenRefresh';
/** A toast has gone by then. */
const LATER = 2500;

function postRefresh(page: string | undefined, values: BillValues): Promise<PageDocument> {
  const envelope = window.getParams(values, 'Bill', 'init', 'SYSBillFieldCallBack', REFRESH);
  return post(window.getvirurl(page), envelope);
}

const refreshValues = () => Bill.NetVerGetBillCBParams().set('__billbackevent', REFRESH).set('__billid', '');

export class FormScan {
  private readonly ask = latest();

  constructor(private readonly form: ScanForm) {}

  /** Sets the page up, before it takes its document. */
  start(page: PageRoot): void {
    const { fromtype, message } = this.form;
    page.fromtype = fromtype;
    page.editCbName = message;
    app.addMessageEvent(message, () => void this.fetchLines(refreshValues));
    receiveScans((code) => window.getResult(code));
  }

  /** Takes a code that the terminal has read. While the form is being settled, nothing more goes into it. */
  async takeCode(code: string): Promise<void> {
    if (!code || window.newApp?.commitLayerData?.show) return;
    const { scanPage, fromtype } = this.form;
    const url = window.getvirurl(`${scanPage}?fromtype=${fromtype}`);
    const isAnswered = await postCode(url, code, { company: '0', invoiceType: '0' });
    if (!isAnswered) this.fetchLater();
  }

  /**
   * After a request that failed on its way, the server may have lines that aren't shown, and whoever misses them
   * scans them again. One more look, when the user has read of the failure.
   */
  private fetchLater(valuesNow?: () => BillValues): void {
    setTimeout(() => void this.fetchLines(valuesNow, true), LATER);
  }

  /** Shows the lines as the server has them now. */
  async fetchLines(valuesNow = () => Bill.NetVerGetBillCBParams(), isLast = false): Promise<void> {
    const page = window.newApp;
    if (!page) return;
    const values = valuesNow();
    const take = (answer: PageDocument) => {
      const callback = answer?.body?.callback;
      if (undoesEntries(callback, values)) return this.fetchLines(valuesNow);
      const groups = callback?.newbill?.groups;
      return groups && window.dealListview?.(page, groups, callback);
    };
    await this.ask(postRefresh(currentWindow()?.url, values), take).catch((failure) => {
      console.warn(failure);
      if (failure instanceof Error && !isLast) this.fetchLater(valuesNow);
    });
  }

  /** Tells the server the lines as they stand here, before a page opens that works on them; whether it took them. */
  storeLines(): Promise<boolean> {
    const values = refreshValues();
    if (values.get('childrefreshEventbox')) values.set('childrefreshEventbox', 1);
    return postRefresh(this.form.page, values).then(
      () => true,
      () => false,
    );
  }

  /** Starts the camera, with the scan page to lay over it. */
  async openCamera(): Promise<void> {
    if (isBusy()) return;
    const document = await holdTaps(() => this.askScanPage());
    if (document) window.LoadBillScanfBox(document);
  }

  private async askScanPage(): Promise<ScanDocument | undefined> {
    if (!(await this.storeLines())) return undefined;
    const url = this.scanAddress();
    // The user has been told of a failure by then.
    const document = await post(url, window.getParams(Bill.NetVerGetBillCBParams())).catch(() => undefined);
    return document && { ...document, url, cbName: this.form.message };
  }

  private scanAddress(): string {
    const { scanPage, fromtype, query } = this.form;
    const fields = fieldsOf(window.newApp?.bill?.groups);
    const valueOf = (name: string) => fieldNamed(fields, name)?.value;
    const values = query.map((name) => `&${name}=${addressValue(valueOf(name))}`);
    return window.getvirurl(`${scanPage}?fromtype=${fromtype}${values.join('')}`);
  }
}

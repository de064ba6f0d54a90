/**
 * Scanning into the detail list of a form. The server keeps the scanned lines: after each code the form fetches
 * them from there. Terminals post their codes from the form itself; on phones a scan page lies over the camera.
 */
import type { BillValues } from '@/document/bill-values';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { refreshEnvelope, refreshValues, valuesToStore, withMark } from '@/document/lines-refresh';
import type { SerialBill } from '@/fields/serial-numbers';
import { holdTaps, isBusy } from '@/frame/commands';
import { runAndStay, runScript } from '@/frame/reply-steps';
import { addressValue } from '@/shell/addresses';
import type { PageDocument } from '@/shell/page-document';
import type { ScanDocument } from '@/shell/scan-purposes';
import { receiveScans } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';
import { form } from './editor-script';
import { LinesBefore } from './lines-before';
import { askAboutCode, lostCodeMessage, postForDocument, scanTask } from './scan-posts';
import { scannedCodes } from './scanned-codes';
import { goodsById } from './totals';

/** How the forms of one kind scan. */
export interface ScanForm {
  /** The kind, as scan page and product list know it. */
  fromtype: string;
  /** The window message on which the form fetches its lines. */
  message: string;
  /**
   * The form's own server page, which learns the lines before the scan page opens. Without one, the scan page learns
   * them itself, with the request for it.
   */
  page?: string;
  /** The server page that takes codes. */
  scanPage?: string;
  /** The fields of the form that the scan page is opened with. */
  query?: string[];
  /** What goes with each code. */
  codeValues?(): Record<string, string>;
  /** Codes go without a company of their own. */
  keepsCompany?: boolean;
  /** The server ends each scan, which the form outlives. */
  staysOpen?: boolean;
  /** The form asks for its lines without saying why. */
  asksPlainly?: boolean;
  /** The form learns something, too, when it has told the server its lines. */
  runsAnswer?: boolean;
  /** What the scan page is asked for with. */
  scanValues?(): BillValues;
  /** The scan page is asked for as any other page. */
  opensPage?: boolean;
  /** The form marks that its lines have changed: when another page has changed them, or also after each code. */
  marksChange?: 'byOthers' | 'always';
  /** When another page has changed the lines, other fields of the form may come anew with them. */
  renewsForm?: boolean;
  /** What the scan page learns beside its own document. */
  tells?(): Partial<ScanDocument>;
  /**
   * Where codes go, and how the scan page is opened, on forms that have other ways than these names tell. There may be
   * no scan page before the form is filled in.
   */
  codeAddress?: string;
  scanAddress?(): string | undefined;
}

/** A toast has gone by then. */
const LATER = 2500;

const postRefresh = (page: string | undefined, values: BillValues) =>
  postForDocument(window.getvirurl(page), refreshEnvelope(values));

/** The lines of the form as the server has them. The script of the form may adjust them. */
async function askForLines(values: BillValues): Promise<PageDocument> {
  const answer = await postRefresh(currentWindow()?.url, values);
  window.checkChangeNum?.(answer);
  return answer;
}

const formValues = () => Bill.NetVerGetBillCBParams();
const markedValues = () => withMark(formValues());

/** How lines are fetched. */
interface Fetching extends Pick<ScanForm, 'renewsForm'> {
  /** It isn't tried again. */
  isLast?: boolean;
  /** The lines can't be had. */
  lost?(): void;
}

const linesNow = () => goodsById(form().scannedList.list);

export class FormScan {
  private readonly codes = scannedCodes(
    (code) => this.postOnce(code),
    () => scanTask(() => this.findLost()),
  );
  /** What the form held when the oldest request went out whose outcome it doesn't show yet. */
  private before: LinesBefore | undefined;
  /** The code that was sent last. */
  private code = '';
  /** One that went out and brought no answer: nobody knows whether it counts. */
  private lost: string | undefined;
  /** The server has lines that the form couldn't fetch. */
  private isBehind = false;
  /** The lines as they were when the camera started. */
  private atStart = new Map<string, number>();
  /** The lines that it has brought are on their way. */
  private fetching: Promise<void> | undefined;
  /** The lines are to be fetched as soon as the server has answered. */
  private isDue = false;

  constructor(private readonly form: ScanForm) {}

  /** Sets the page up, before it takes its document. */
  start(page: PageRoot): void {
    this.follow(page);
    receiveScans((code) => window.getResult(code));
  }

  /** Fetches the lines whenever another page has changed them. */
  follow(page: PageRoot): void {
    const { fromtype, message } = this.form;
    page.fromtype = fromtype;
    page.editCbName = message;
    app.addMessageEvent(message, () => this.refresh());
    app.addMessageEvent<string>(lostCodeMessage(message), (reply) =>
      this.tellScanned(reply).catch(console.warn),
    );
  }

  /** Takes a code that the terminal has read. */
  async takeCode(code: string): Promise<void> {
    if (code) await this.send(code);
  }

  /** Sends a code, whatever it holds. */
  async send(code: string): Promise<void> {
    // The page for serial numbers runs the script of the form, too.
    if ((windowDocument()?.body.bill as SerialBill | undefined)?.serialData) {
      return app.sendMessage('addSerial', code);
    }
    const sent = this.codes.send(code);
    this.codes.holdForm();
    await sent;
  }

  /** Sends a code. When no answer comes, the lines tell whether it counts, before another one goes out. */
  private async postOnce(code: string): Promise<void> {
    await this.findLost();
    // What an earlier code has brought isn't taken for this one.
    if (this.isBehind) await this.hasMoreGoods();
    try {
      await this.post(code);
    } catch (failure) {
      if (!(failure instanceof Error)) throw failure;
      this.lost = code;
      const look = () => scanTask(() => this.findLost()).catch(console.warn);
      const isThere = await this.findLost(false).catch(() => void setTimeout(look, LATER));
      if (!isThere) throw failure;
    }
  }

  /** Whether the server has counted the lost code. Its line is shown then, and it isn't sent again. */
  private async findLost(isNamed = true): Promise<boolean> {
    const { lost } = this;
    if (lost === undefined) return false;
    const isThere = Boolean(window.newApp) && (await this.hasMoreGoods());
    this.lost = undefined;
    if (isThere && isNamed) this.codes.forget(lost);
    return isThere;
  }

  /** Whether the server has more goods than the form had before the scan. Shows them. */
  private async hasMoreGoods(): Promise<boolean> {
    const { before = new LinesBefore() } = this;
    before.tell();
    const { body } = await askForLines(formValues());
    this.before = undefined;
    this.isBehind = false;
    const groups = body?.callback?.newbill?.groups;
    if (!groups) return false;
    const growth = before.growth(groups, form().scannedList);
    before.update(groups, body.callback);
    return growth > 0;
  }

  private post(code: string): Promise<void> {
    const { scanPage, fromtype, codeAddress = `${scanPage}?fromtype=${fromtype}` } = this.form;
    this.code = code;
    const { company = '0', invoiceType = '0', ...more } = this.form.codeValues?.() ?? {};
    const values = { ...more, ...(!this.form.keepsCompany && { company, invoiceType }) };
    const run = this.form.staysOpen ? runAndStay : runScript;
    return this.bring(async () => {
      const { body } = await askAboutCode(window.getvirurl(codeAddress), code, values);
      run(body?.callback?.scripttext);
    });
  }

  /** Posts what the user has chosen of the lines that the last code may mean. */
  choose(ask: () => Promise<unknown>): Promise<void> {
    const sent = scanTask(() => this.bring(ask)).catch((failure) => {
      if (failure instanceof Error) this.fetchLater();
      throw failure;
    });
    this.codes.holdForm();
    return sent;
  }

  /** Posts something that may bring lines, and shows them. */
  private async bring(ask: () => Promise<unknown>): Promise<void> {
    if (window.newApp) this.before ??= new LinesBefore();
    this.fetching = undefined;
    try {
      await ask();
    } catch (failure) {
      if (!(failure instanceof Error)) this.before = undefined;
      throw failure;
    }
    // The next code goes out with the lines that this one has brought.
    if (this.fetching) await this.fetching;
    else this.before = undefined;
  }

  /** Looks once for all that the scan page has told of while the server was busy. */
  refresh(asksPlainly = this.form.asksPlainly): void {
    if (this.isDue) return;
    this.isDue = true;
    void scanTask(() => {
      this.isDue = false;
      const { marksChange, renewsForm } = this.form;
      const valuesNow = asksPlainly ? formValues : marksChange ? valuesToStore : refreshValues;
      return this.fetchLines(valuesNow, { renewsForm });
    });
    this.codes.holdForm();
  }

  /** Shows the lines that a code has brought. Whoever has to do without them is told, and can ask for them again. */
  showLines(): void {
    const { code } = this;
    const valuesNow = this.form.marksChange === 'always' ? markedValues : formValues;
    const miss = () =>
      this.codes.miss(code, () => void scanTask(() => this.fetchLines(valuesNow, { lost: miss })));
    this.fetching = this.fetchLines(valuesNow, { lost: miss });
  }

  /**
   * After a request that failed on its way, the server may have lines that aren't shown, and whoever misses them
   * scans them again. One more look, when the user has read of the failure.
   */
  private fetchLater(valuesNow = formValues, fetching: Fetching = {}): void {
    setTimeout(() => void scanTask(() => this.fetchLines(valuesNow, { ...fetching, isLast: true })), LATER);
  }

  /** Shows the lines as the server has them now, with what the user has entered meanwhile. */
  private async fetchLines(valuesNow: () => BillValues, fetching: Fetching = {}): Promise<void> {
    // The page over the camera runs the script of a form that hands it its own document.
    if (!window.newApp) return;
    if (this.lost !== undefined) return void (await this.findLost().catch(console.warn));
    const before = (this.before ??= new LinesBefore());
    try {
      const { body } = await askForLines(valuesNow());
      const groups = body?.callback?.newbill?.groups;
      if (groups) before.update(groups, body.callback);
      if (groups && fetching.renewsForm) window.dealPageData(body.callback!);
      this.before = undefined;
      this.isBehind = false;
    } catch (failure) {
      this.isBehind = true;
      console.warn(failure);
      if (failure instanceof Error && !fetching.isLast) return this.fetchLater(valuesNow, fetching);
      this.before = undefined;
      fetching.lost?.();
    }
  }

  /** Tells the server the lines as they stand here, before a page opens that works on them; whether it took them. */
  storeLines(): Promise<boolean> {
    const { page, runsAnswer } = this.form;
    return scanTask(() => postRefresh(page, valuesToStore())).then(
      ({ body }) => {
        if (runsAnswer) runScript(body?.callback?.scripttext);
        return true;
      },
      () => false,
    );
  }

  /** The same for a tap, unless another one is still at work. */
  async storeFirst(): Promise<boolean> {
    return !isBusy() && (await holdTaps(() => this.storeLines()));
  }

  /** Tells the page over the camera how many pieces the lines had before it that have more by now. */
  private async tellScanned(reply: string): Promise<void> {
    await scanTask(() => this.hasMoreGoods());
    const grown: Record<string, number> = {};
    for (const [id, count] of linesNow()) {
      const before = this.atStart.get(id) ?? 0;
      if (count > before) grown[id] = before;
    }
    app.sendMessage(reply, grown);
  }

  /** Starts the camera, with the scan page to lay over it. */
  async openCamera(): Promise<void> {
    if (isBusy()) return;
    this.atStart = linesNow();
    const document = await holdTaps(() => this.askScanPage());
    if (document) window.LoadBillScanfBox(document);
  }

  private async askScanPage(): Promise<ScanDocument | undefined> {
    const { page, scanValues = page === undefined ? valuesToStore : formValues } = this.form;
    if (page !== undefined && !(await this.storeLines())) return undefined;
    const url = this.scanAddress();
    if (!url) return undefined;
    const kind = this.form.opensPage ? ['bill', 'init'] : [];
    const ask = () => postForDocument(url, window.getParams(scanValues(), ...kind));
    // The user has been told of a failure by then.
    const document = await scanTask(ask).catch(() => undefined);
    return document && { ...document, ...this.form.tells?.(), url, cbName: this.form.message };
  }

  private scanAddress(): string | undefined {
    const { scanPage, fromtype, query = [] } = this.form;
    if (this.form.scanAddress) {
      const address = this.form.scanAddress();
      return address && window.getvirurl(address);
    }
    const fields = fieldsOf(window.newApp?.bill?.groups);
    const valueOf = (name: string) => fieldNamed(fields, name)?.value;
    const values = query.map((name) => `&${name}=${addressValue(valueOf(name))}`);
    return window.getvirurl(`${scanPage}?fromtype=${fromtype}${values.join('')}`);
  }
}

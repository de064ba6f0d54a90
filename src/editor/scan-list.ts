/**
 * Scanning lines into a list, over the camera. The document of the scan page holds the list. Each code is posted with
 * it; the answer brings the scanned line and the totals, and the form below fetches its lines again.
 */
import { type Component, reactive } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { DetailList } from '@/document/detail-list';
import { rowKey } from '@/document/row-key';
import { runScript } from '@/frame/reply-steps';
import type { Cell } from '@/shell/page-document';
import { doesWithoutCodes, holdPage, lacksCodes } from '@/shell/leaving';
import { tellsFailure } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import { fieldsOf } from '@/document/form-fields';
import type { ScanScript } from './editor-script';
import ScanBar from './ScanBar.vue';
import { type GrownLines, lostCodeMessage, postCode, postForDocument, scanTask } from './scan-posts';
import { ScanQuantity, totalOf } from './scan-quantity';
import { scannedCodes } from './scanned-codes';

/** Some forms don't answer. */
const PATIENCE = 8000;

/** The totals of a scan, as the server adds them up. */
export interface ScanSummary {
  /** Quantity and amount of all scanned lines, and their count. */
  num1?: string | number;
  money1?: string | number;
  listcount?: string | number;
}

/** A scanned line: one value for each column of the list. */
export interface ScannedRow extends Partial<Record<string, string | number>> {
  title?: string;
  num1?: string | number;
  unitname?: string;
  /** The path of a picture. */
  productPhoto?: string;
}

export class ScanList {
  // What differs between the scans of different forms

  /** The column that names a line; a line that is scanned again replaces itself. */
  readonly key: string = 'id';
  /** The server page that takes codes and quantities, where it isn't the document's own. */
  readonly page: string | undefined = undefined;
  /** The one that takes codes, where that is another one still. */
  readonly codePage: string | undefined = undefined;
  readonly finishText: string = '扫描完毕';
  /** The names of products are no markup, whatever they hold. */
  readonly hasPlainNames: boolean = false;
  /** The form hears of each line, or only of the end. */
  readonly tellsEachLine: boolean = true;
  /** The server learns at the end what was changed last; some have no use for that. */
  readonly storesAtEnd: boolean = true;
  /** The script of its answer says whether the scan is over; else only a refusal keeps it open. */
  readonly endsByScript: boolean = false;
  /** What a quantity may be. */
  readonly Quantity = ScanQuantity;

  /** What goes with each code. */
  get codeValues(): Record<string, string> {
    return { scanType: '0' };
  }

  // What is shown

  summary: ScanSummary = {};
  /**
   * The line that was scanned last, and its quantity as the user changes it. A line without a quantity needs another
   * code.
   */
  line: ScannedRow | undefined = undefined;
  quantity: ScanQuantity | undefined = undefined;
  isFinishing = false;
  /** A code has been lost, and the form can't tell yet whether it counts. */
  protected isUnsure = false;
  readonly codes = scannedCodes((code) => this.post(code), this.findLost && (() => this.findLost!()));

  protected async post(code: string): Promise<void> {
    await this.settle();
    try {
      await postCode(this.address(this.codePage), code, this.codeValues);
    } catch (failure) {
      if (failure instanceof Error && (await this.takeBack(code))) return;
      throw failure;
    }
  }

  /** Before codes are sent again: some may count after all. */
  protected findLost?(): Promise<void>;

  /** Nothing goes out before it is known what has become of a lost code. */
  private async settle(): Promise<void> {
    if (this.isUnsure) await this.takeBack();
    if (this.isUnsure) throw new Error('A code may count or not');
  }

  /**
   * The server may have counted a code though no answer came, on a line that isn't listed here. With the next post it
   * learns how many pieces the line had before: a code that has failed counts when it is sent again, and only then.
   * Gives true where it counts already.
   */
  protected async takeBack(_code?: string): Promise<boolean | void> {
    const grown = await askForm<GrownLines>(lostCodeMessage);
    this.isUnsure = grown === 'unknown';
    if (grown === 'unknown') return;
    if (!grown) this.refreshForm();
    for (const [id, num1] of Object.entries(grown ?? {})) {
      if (!scanLists().some((list) => this.find(list, id))) this.merge({ id, num1 });
    }
  }

  /** Shows what a code has brought; when the scan starts, there are only totals. */
  add(summary: ScanSummary, row?: ScannedRow): void {
    this.summary = summary;
    this.line = row;
    this.quantity = row && new this.Quantity(row.num1, (quantity) => this.setQuantity(quantity));
    if (row) this.merge({ ...row, num1: this.quantity!.taken ?? '' });
    if (this.tellsEachLine) this.refreshForm();
  }

  protected merge(row: ScannedRow): void {
    for (const list of scanLists()) {
      const cells = list.list!.headers.map(({ dbname = '' }) => row[this.isKey(dbname) ? this.key : dbname]);
      const known = this.find(list, row[this.key]);
      if (known) list.replaceAll(list.rows.map((other) => (other === known ? cells : other)));
      else list.append([cells]);
    }
  }

  setQuantity(quantity: Cell): void {
    this.setCell('num1', quantity);
  }

  /** Sets a cell of the line that was scanned last. */
  protected setCell(column: string, value: Cell): void {
    for (const list of scanLists()) {
      const row = this.find(list, this.line?.[this.key]);
      if (row) list.set(rowKey(row), column, value);
    }
  }

  private isKey(column = ''): boolean {
    return column.toLowerCase() === this.key.toLowerCase();
  }

  private find({ list, rows }: DetailList, key: Cell): Cell[] | undefined {
    const place = list!.headers.findIndex(({ dbname }) => this.isKey(dbname));
    return place < 0 ? undefined : rows.find((row) => String(row[place]) === String(key));
  }

  /** What a piece of the scanned line costs, where the scan shows that. */
  get price(): string | number | undefined {
    return undefined;
  }

  // The totals

  /** How many lines there are, for the button that ends the scan. */
  get count(): string | number | undefined {
    return this.summary.listcount ?? 0;
  }

  /** With what the user has changed since the server added the quantities up. */
  get total(): string | number {
    const { num1 = '' } = this.summary;
    const change = this.quantity?.change;
    return change ? totalOf([num1, change]) : num1;
  }

  /** Empty until the server has seen a changed quantity; nothing where the scan has no amounts. */
  get amount(): string | number | undefined {
    const { money1 } = this.summary;
    return money1 !== undefined && this.quantity?.change ? '' : money1;
  }

  // The server

  private address(page = this.page): string {
    return window.getvirurl(page ?? windowDocument()?.url);
  }

  get isBusy(): boolean {
    return this.codes.pending > 0 || this.isFinishing;
  }

  /** The server may have a line that the form doesn't know. */
  get isAhead(): boolean {
    return this.isBusy;
  }

  async takeCode(code: string): Promise<void> {
    if (code) await this.codes.send(code);
  }

  /**
   * Stores the quantities, once the server has all codes, and goes back to the form. What the server refuses can be put
   * right first.
   */
  async finish(): Promise<void> {
    if (this.isFinishing) return;
    this.isFinishing = true;
    if (!this.codes.pending && lacksCodes('leave') && !(await doesWithoutCodes('leave'))) {
      this.isFinishing = false;
      return;
    }
    const { length } = this.codes.missed;
    const store = async () => {
      if (this.codes.missed.length > length) return false;
      if (!this.storesAtEnd) return true;
      await this.settle();
      return this.store();
    };
    const isStored = await holdPage(
      scanTask(store).catch((failure) => {
        // The server may have stored them all the same.
        if (failure instanceof Error) this.refreshForm();
        return false;
      }),
    );
    this.isFinishing = false;
    // A code that was read meanwhile is still to be shown.
    if (!isStored || this.codes.pending) return;
    this.tellOfEnd();
    window.scanOverlay?.end();
  }

  protected tellOfEnd(): void {
    this.refreshForm();
  }

  /** What is posted when the scan is finished. */
  lastValues(): BillValues {
    return Bill.NetVerGetBillCBParams()
      .set('scanType', '0')
      .set('priceAfterTax', '0')
      .set('num1', this.quantity?.taken);
  }

  protected async store(): Promise<boolean> {
    const envelope = window.getParams(this.lastValues(), 'Bill', 'init', 'SysBillSave');
    const { body } = await postForDocument(this.address(), envelope);
    const script = body?.callback?.scripttext;
    runScript(script);
    if (tellsFailure(script)) return false;
    const isOver = !this.endsByScript || !script || script.includes('ui.close');
    if (!isOver) this.refreshForm();
    return isOver;
  }

  refreshForm(): void {
    const { cbName } = windowDocument() ?? {};
    if (cbName) app.sendMessage(cbName);
  }
}

/** Asks the form below what has grown since the camera started. */
export function askForm<Answer>(question: (refresh: string) => string): Promise<Answer | undefined> {
  const { cbName } = windowDocument() ?? {};
  return new Promise((resolve) => {
    if (!cbName) return resolve(undefined);
    const reply = `${cbName}_lines${Date.now()}`;
    app.addMessageEvent(reply, resolve);
    app.sendMessage(question(cbName), reply);
    setTimeout(resolve, PATIENCE);
  });
}

/** The lists of the document; scan pages have one. */
export function scanLists(): DetailList[] {
  const bill = windowDocument()?.body.bill;
  const fields = fieldsOf(bill?.groups).filter(({ uitype, listview }) => uitype === 'listview' && listview);
  return fields.map((field) => new DetailList({ bill }, field));
}

/** The private script of a scan page whose codes go into a list. */
export function scanInto(list: ScanList, bar: Component = ScanBar): ScanScript {
  const state = reactive(list) as ScanList;
  currentWindow()?.addEventListener('close', () => state.isAhead && state.refreshForm());
  return {
    hooks: { getResult: (code) => void state.takeCode(code) },
    commands: {
      AddScanfItem(summary?: ScanSummary | null, row?: ScannedRow) {
        window.scanOverlay!.draw(bar, { list: state });
        state.add(summary ?? {}, row);
      },
    },
  };
}

/**
 * Pages on which the serial numbers of one quantity are put together. They answer the field that opened them with the
 * numbers, joined by ",". Codes come by hand, from the terminal's scanner, or from the page over the camera.
 */
import type { SerialBill, SerialData } from '@/fields/serial-numbers';
import { clone } from '@/shell/clone';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';

export interface SerialNumber {
  number: string;
  isTicked: boolean;
  /** It was there when the page opened. */
  isOld?: boolean;
}

const LONGEST = 50;

export abstract class SerialPage {
  title = t('编辑序列号');
  bill: SerialBill = {};
  entries: SerialNumber[] = [];
  typed = '';
  /** What is told when there are as many as there may be. */
  abstract readonly fullNotice: string;

  start(): void {
    window.__currwin = currentWindow();
    this.bill = windowDocument()?.body.bill ?? {};
    this.fill();
    document.title = this.title;
    app.addMessageEvent<string>('addSerial', (number) => this.take(number));
    receiveScans((code) => this.read(code));
  }

  get data(): Partial<SerialData> {
    return this.bill.serialData ?? {};
  }

  /** How many there may be; no number when nothing limits them. */
  get most(): number {
    return this.data.isCheck === false ? NaN : parseInt(String(this.data.num), 10);
  }

  /** The numbers that the field holds: joined, or as a set. */
  fill(): void {
    const text = String(this.data.value ?? '');
    const numbers = parseJson<{ SerialNumbers?: string }>(text)?.SerialNumbers ?? text;
    this.entries = numbers
      .split(',')
      .filter(Boolean)
      .map((number) => ({ number, isTicked: true, isOld: true }));
  }

  get canAdd(): boolean {
    return true;
  }

  get canTick(): boolean {
    return false;
  }

  get canConfirm(): boolean {
    return true;
  }

  canRemove(_entry: SerialNumber): boolean {
    return true;
  }

  /** Takes a code, or says on this page and over the camera why not. */
  take(number: string): void {
    if (!number) return;
    const problem = this.problemOf(number);
    if (problem) ui.toast(t(problem));
    else this.add(number);
    app.sendMessage(problem ? 'tipMsg' : 'updateSerial', problem ? t(problem) : number);
  }

  /** A number from the scanner. */
  protected read(number: string): void {
    this.take(number);
  }

  problemOf(number: string): string {
    if (number.length > LONGEST) return '序列号超长';
    if (this.entries.length >= this.most) return this.fullNotice;
    return this.entries.some((entry) => entry.number === number) ? '已存在相同的序列号' : '';
  }

  add(number: string): void {
    this.entries.push({ number, isTicked: true });
  }

  remove(gone: SerialNumber[]): void {
    this.entries = this.entries.filter((entry) => !gone.includes(entry));
  }

  scan(): void {
    const document = windowDocument();
    if (document) window.LoadBillScanfBox(clone(document) as PageDocument, null, 2);
  }

  get numbers(): string[] {
    return this.entries.filter(({ isTicked }) => isTicked).map(({ number }) => number);
  }

  abstract confirm(): unknown;

  answer(): void {
    app.sendMessage(this.data.cbName ?? '', this.numbers.join(','));
    ui.close();
  }
}

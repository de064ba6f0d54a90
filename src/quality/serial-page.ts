/**
 * Pages on which the serial numbers of one quantity are put together. They answer the field that opened them with the
 * numbers, joined by ",". Codes come by hand, from the terminal's scanner, or from the page over the camera.
 */
import type { SerialBill, SerialData } from '@/fields/serial-numbers';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { PageDocument } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';

/** A line of the page. */
export interface ShownNumber {
  number: string;
  isTicked?: boolean;
  canRemove?: boolean;
}

const LONGEST = 50;

export abstract class SerialPage {
  topbarTitle = t('编辑序列号');
  readonly isPDA = isTerminal();
  bill: SerialBill = {};
  /** What is typed. */
  value = '';
  /** The field has its answer. */
  protected isDone = false;
  private isClosing = false;

  /** Whether numbers can be typed, lines can be ticked, and the page has an answer to give. */
  abstract readonly canType: boolean;
  abstract readonly canTick: boolean;
  abstract readonly canConfirm: boolean;
  abstract readonly shown: ShownNumber[];
  /** The numbers that count. */
  abstract readonly numbers: string[];

  start(): void {
    window.__currwin = currentWindow();
    this.bill = windowDocument()?.body.bill ?? {};
    this.fill();
    document.title = this.topbarTitle;
    app.addMessageEvent<string>('addSerial', (number) => this.addSerial(number));
    receiveScans((code) => this.read(code));
  }

  /** Takes over what the field holds. */
  abstract fill(): void;

  get data(): Partial<SerialData> {
    return this.bill.serialData ?? {};
  }
  /** How many numbers there are to be. */
  get serialNum() {
    return this.data.num;
  }
  /** Whether there have to be so many. */
  get isCheck(): boolean {
    return this.data.isCheck !== false;
  }
  get cbName(): string {
    return this.data.cbName ?? '';
  }

  /** Takes a code, or says on this page and over the camera why not. */
  addSerial(number: string): void {
    if (!number || this.isDone) return;
    // The answer has a comma between two numbers: one with a comma would come back as several.
    if (number.length <= LONGEST && number.includes(',')) {
      for (const one of split(number)) this.addSerial(one);
      return;
    }
    const refusal = number.length > LONGEST ? '序列号超长' : this.accept(number);
    if (refusal) ui.toast(t(refusal));
    app.sendMessage(refusal ? 'tipMsg' : 'updateSerial', refusal ? t(refusal) : number);
  }

  /** Lets a number count, or tells what speaks against it. */
  protected abstract accept(number: string): string | undefined;

  /** A code from the terminal's scanner. */
  protected read(code: string): void {
    this.addSerial(code);
  }

  /** What was typed, and the button beside it. */
  enter(): void {
    this.addSerial(this.value);
  }

  /** The page over the camera is of its own kind, whatever the document says. */
  scan(): void {
    const document = windowDocument();
    if (document) window.LoadBillScanfBox({ ...(clone(document) as PageDocument), url: '' }, null, 2);
  }

  abstract confirm(): unknown;

  protected answer(): void {
    this.isDone = true;
    app.sendMessage(this.cbName, this.numbers.join(','));
  }

  close(): void {
    if (!this.isClosing) ui.close();
    this.isClosing = true;
  }
}

export const split = (numbers: unknown) =>
  String(numbers || '')
    .split(',')
    .filter(Boolean);

/** Why one more number can't be entered. */
export function refusalOf(
  number: string,
  numbers: string[],
  most: number,
  isFull: string,
): string | undefined {
  if (numbers.length >= most) return isFull;
  return numbers.includes(number) ? '已存在相同的序列号' : undefined;
}

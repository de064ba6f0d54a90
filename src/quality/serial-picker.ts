/** The serial numbers of a quantity of stock: typed and scanned, or ticked where the server has sent those in stock. */
import { defaultHooks } from '@/document/default-hooks';
import { readNumber, withoutNoise } from '@/document/numbers';
import { titleHolds } from '@/document/titles';
import { mayPost, type Reply, runCommand } from '@/frame/commands';
import { noDocumentCame, runScript } from '@/frame/reply-steps';
import { scriptCommand } from '@/shell/commands';
import { phrase, t } from '@/shell/language';
import type { Cell, ListView } from '@/shell/page-document';
import { currentWindow, type PageWindow, windowDocument } from '@/shell/surface';
import { refusalOf, SerialPage, type ShownNumber, split } from './serial-page';

/** The page for a quantity. Its form says whether numbers are entered or chosen. */
export const serialPicker = (): SerialPicker =>
  windowDocument()?.body.bill?.ui?.title === t('选择序列号') ? new SerialChoice() : new SerialEntry();

export abstract class SerialPicker extends SerialPage {
  /** By this the script of the form that opened the page knows where it runs. */
  abstract readonly pageModel: 'add' | 'search';
  readonly canType = true;
  readonly canConfirm = true;
  /**
   * What the server gets: a list of serial numbers, and its place in the document. A form that has only lent its
   * document keeps its own lists.
   */
  lvw: { gi: number; fi: number; data: Partial<ListView> } = { gi: 0, fi: 0, data: {} };

  fill(): void {
    const { ui, groups = [] } = this.bill;
    this.topbarTitle = ui?.title || this.topbarTitle;
    if (!titleHolds(ui?.title, '序列号')) return;
    groups.forEach(({ fields }, gi) => {
      const fi = fields.findIndex(({ uitype }) => uitype === 'listview');
      const data = fields[fi]?.listview;
      if (data) this.lvw = { gi, fi, data };
    });
    if (this.lvw.data.headers) this.lvw.data.rows ??= [];
  }

  /** Scripts that add a number say so. The page counts by itself. */
  updateNumber(): void {}

  /** What is wrong with the numbers, as the user reads it. */
  protected get problem(): string {
    return '';
  }

  /** The numbers count at once, or as soon as the server has them. */
  async confirm(): Promise<void> {
    // The server may still have to look at scanned numbers.
    if (this.isDone || !(await mayPost())) return;
    if (this.problem) return ui.toast(this.problem);
    const { xlhUrl } = currentWindow() as PageWindow & { xlhUrl?: string };
    if (xlhUrl) {
      const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'bill', 'init', 'SysBillSave');
      const command = { url: xlhUrl, envelope, button: {} };
      return runCommand(command, [noDocumentCame, (reply) => this.takeReply(reply)]);
    }
    this.answer();
    this.close();
  }

  private takeReply({ script }: Reply): void {
    if (this.isTaken(script)) this.answer();
    runScript(script);
    if (this.isDone) this.close();
    else if (!script) ui.toast(t('访问不太顺畅，请稍后再试'));
  }

  /** Whether the server has taken the numbers. */
  protected abstract isTaken(script: string): boolean;
}

/** In the rows that the server gets for entered numbers, the place of the number. */
const ENTERED = 1;

export class SerialEntry extends SerialPicker {
  readonly pageModel = 'add';
  readonly canTick = false;
  listBill: string[] = [];

  fill(): void {
    super.fill();
    this.listBill = split(this.data.value);
  }

  get numbers(): string[] {
    return this.listBill;
  }
  get shown(): ShownNumber[] {
    return this.listBill.map((number) => ({ number, canRemove: true }));
  }
  get checkNumber(): string {
    return phrase(t('共'), this.listBill.length, t('个'));
  }

  /** How many there may be; no number when nothing limits them. */
  private get most(): number {
    return this.isCheck ? parseInt(String(this.serialNum), 10) : NaN;
  }

  /** The script of the form may have the server look at each scanned number, which then adds it. */
  protected read(code: string): void {
    const isChecked = scriptCommand('CAddXlhItem') && window.getResult !== defaultHooks.getResult;
    if (isChecked) window.getResult(code);
    else super.read(code);
  }

  protected accept(number: string): string | undefined {
    const refusal = refusalOf(number, this.listBill, this.most, '序列号数量不可超过编辑数量');
    if (refusal) return refusal;
    this.lvw.data.rows?.push([0, number, 1]);
    this.listBill.push(number);
    return undefined;
  }

  remove(place: number): void {
    const [gone] = this.listBill.splice(place, 1);
    const { data } = this.lvw;
    if (data.rows) data.rows = data.rows.filter((row) => String(row[ENTERED]) !== gone);
  }

  clear(): void {
    this.listBill = [];
    if (this.lvw.data.rows) this.lvw.data.rows = [];
  }

  protected get problem(): string {
    const { length } = this.listBill;
    if (!this.isCheck) return '';
    if (!length) return t('请点击添加序列号');
    if (!(length < this.most)) return '';
    const [there, wanted] = [length, this.serialNum].map((count) => `【${count}】`);
    return phrase(t('存在序列号个数'), there, t('和数量'), wanted, t('不相等'));
  }

  protected isTaken(script: string): boolean {
    return /window\.(?:onSaveXlhData|CAddXlhItem)/.test(script);
  }
}

/** In the rows of numbers in stock, the places of the tick, of the number, and of the quantity it stands for. */
const TICK = 0;
const NUMBER = 2;
const QUANTITY = 3;

const isTicked = (row: Cell[]) => String(row[TICK]) === '1';

export class SerialChoice extends SerialPicker {
  readonly pageModel = 'search';
  readonly canTick = true;
  /** The rows that hold what was searched for. */
  serialRows: Cell[][] = [];

  fill(): void {
    super.fill();
    this.enter();
  }

  private get ticked(): Cell[][] {
    return (this.lvw.data.rows ?? []).filter(isTicked);
  }
  get numbers(): string[] {
    return this.ticked.map((row) => String(row[NUMBER]));
  }
  get shown(): ShownNumber[] {
    return this.serialRows.map((row) => ({ number: String(row[NUMBER]), isTicked: isTicked(row) }));
  }
  get allCheck(): boolean {
    return this.serialRows.length > 0 && this.serialRows.every(isTicked);
  }
  /** The quantity that the ticked numbers stand for. */
  get serialCount(): number {
    return withoutNoise(
      this.ticked.reduce((sum, row) => sum + (readNumber(row[QUANTITY] as string) || 0), 0),
    );
  }

  /** Searches for what was typed. */
  enter(): void {
    this.serialRows = (this.lvw.data.rows ?? []).filter((row) => String(row[NUMBER]).includes(this.value));
  }

  toggle(place: number): void {
    const row = this.serialRows[place]!;
    row[TICK] = isTicked(row) ? '0' : '1';
  }

  toggleAll(): void {
    const tick = this.allCheck ? '0' : '1';
    for (const row of this.serialRows) row[TICK] = tick;
  }

  protected accept(number: string): string | undefined {
    const found = this.serialRows.filter((row) => String(row[NUMBER]) === number);
    if (!found.length) return '序列号不存在';
    const isKnown = found.some(isTicked);
    for (const row of found) row[TICK] = '1';
    return isKnown ? '序列号重复' : undefined;
  }

  protected isTaken(): boolean {
    return true;
  }
}

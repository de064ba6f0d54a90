/** The serial numbers of a quantity of stock: typed and scanned, or ticked where the server has sent those in stock. */
import { defaultHooks } from '@/document/default-hooks';
import { fieldsOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { runScript } from '@/frame/reply-steps';
import { t } from '@/shell/language';
import type { Cell, ListView, PageDocument } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { type SerialNumber, SerialPage } from './serial-page';

interface StockNumber extends SerialNumber {
  row?: Cell[];
}

/** In the rows of numbers in stock, the places of the tick and of the number. */
const TICK = 0;
const NUMBER = 2;

export class SerialPicker extends SerialPage {
  fullNotice = '序列号数量不可超过编辑数量';
  entries: StockNumber[] = [];

  fill(): void {
    this.title = this.bill.ui?.title || this.title;
    if (!this.canTick) return super.fill();
    this.entries = (this.list?.rows ?? []).map((row) => ({
      number: String(row[NUMBER]),
      isTicked: String(row[TICK]) === '1',
      row,
    }));
    return undefined;
  }

  /** What the server gets: a list of serial numbers. A form that has only lent its document keeps its own lists. */
  private get list(): ListView | undefined {
    if (!titleHolds(this.title, '序列号')) return undefined;
    const lists = fieldsOf(this.bill.groups).filter(({ uitype }) => uitype === 'listview');
    return lists[lists.length - 1]?.listview;
  }

  get canTick(): boolean {
    return this.title === t('选择序列号');
  }

  get canAdd(): boolean {
    return !this.canTick;
  }

  canRemove(): boolean {
    return this.canAdd;
  }

  take(number: string): void {
    const found = this.canTick && this.entries.find((entry) => entry.number === number);
    if (found) found.isTicked = true;
    else super.take(number);
  }

  /** What the form calls the page, which its script knows it by. */
  get topbarTitle(): string {
    return this.title;
  }

  /** Where numbers are entered, the script of the form may have the server look at each. */
  protected read(number: string): void {
    const isLeftToScript = this.title === t('序列号录入') && window.getResult !== defaultHooks.getResult;
    if (isLeftToScript) window.getResult(number);
    else super.read(number);
  }

  problemOf(number: string): string {
    return this.canTick ? '序列号不存在' : super.problemOf(number);
  }

  add(number: string): void {
    super.add(number);
    this.list?.rows.push([0, number, 1]);
  }

  remove(gone: SerialNumber[]): void {
    super.remove(gone);
    const { list } = this;
    const numbers = gone.map(({ number }) => number);
    if (list) list.rows = list.rows.filter((row) => !row.some((cell) => numbers.includes(String(cell))));
  }

  /** What is wrong with the count. */
  private get problem(): string {
    const { length } = this.entries;
    if (this.canTick || this.data.isCheck === false) return '';
    if (!length) return t('请点击添加序列号');
    const isShort = length < this.most;
    return isShort
      ? `${t('存在序列号个数')}【${length}】${t('和数量')}【${this.data.num}】${t('不相等')}`
      : '';
  }

  async confirm(): Promise<void> {
    if (this.problem) return ui.toast(this.problem);
    for (const { row, isTicked } of this.entries) if (row) row[TICK] = isTicked ? '1' : '0';
    const { xlhUrl } = currentWindow() as PageWindow & { xlhUrl?: string };
    return !xlhUrl || (await this.isSaved(xlhUrl)) ? this.answer() : undefined;
  }

  /** The server has to agree; its script says so, or why not. */
  private async isSaved(url: string): Promise<boolean> {
    const envelope = window.getParams(Bill.NetVerGetBillCBParams(), 'bill', 'init', 'SysBillSave');
    const answer = await post<PageDocument | string | null>(url, envelope).catch(() => undefined);
    // The user has read a text already.
    if (!answer || typeof answer !== 'object') return false;
    const script = answer.body?.callback?.scripttext ?? '';
    const isTaken = this.canTick || /window\.(?:onSaveXlhData|CAddXlhItem)/.test(script);
    if (script) runScript(script);
    else if (!isTaken) ui.toast(t('访问不太顺畅，请稍后再试'));
    return isTaken;
  }
}

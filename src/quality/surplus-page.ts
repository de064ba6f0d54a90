/** The serial numbers of a counted line: more are added to a surplus, those of a shortage are unticked. */
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { refusalOf, SerialPage, type ShownNumber, split } from './serial-page';

/** A field may hold its numbers with other marks of the line. */
interface SerialNumberSet {
  SerialNumbers?: string | null;
}

export class SurplusPage extends SerialPage {
  listBill: { title: string; checked: 0 | 1 }[] = [];
  /** How many there were when the page opened. */
  oldListNum = 0;

  fill(): void {
    const { value } = this.data;
    const set = typeof value === 'string' ? parseJson(value) : value;
    const numbers = typeof set === 'object' ? (set as SerialNumberSet | null)?.SerialNumbers : value;
    const checked = this.canConfirm ? 1 : 0;
    this.listBill = split(numbers).map((title) => ({ title, checked }));
    this.oldListNum = this.listBill.length;
  }

  /** 1 for a surplus, -1 for a shortage, 0 for neither. */
  get pandianSatus(): number {
    return Number(this.data.pandianSatus) || 0;
  }
  /** A count goes on that was saved for later. */
  get isEditModel(): boolean {
    return Boolean(this.data.isEdit);
  }

  get canType(): boolean {
    return this.pandianSatus === 1;
  }
  get canTick(): boolean {
    return this.pandianSatus === -1;
  }
  get canConfirm(): boolean {
    return this.pandianSatus !== 0;
  }

  get numbers(): string[] {
    return this.listBill.filter(({ checked }) => checked).map(({ title }) => title);
  }
  get shown(): ShownNumber[] {
    return this.listBill.map(({ title, checked }, place) => ({
      number: title,
      isTicked: checked === 1,
      canRemove: this.isEditModel || place >= this.oldListNum,
    }));
  }

  private get most(): number {
    return this.isCheck ? Number(this.serialNum) : NaN;
  }

  protected accept(number: string): string | undefined {
    const known = this.listBill.map(({ title }) => title);
    const refusal = refusalOf(number, known, this.most, '序列号数量不可超过盘盈数量');
    if (!refusal) this.listBill.push({ title: number, checked: 1 });
    return refusal;
  }

  remove(place: number): void {
    this.listBill.splice(place, 1);
  }

  toggle(place: number): void {
    const entry = this.listBill[place]!;
    entry.checked = entry.checked ? 0 : 1;
  }

  confirm(): void {
    if (this.isDone) return;
    if (this.canType && this.listBill.length > this.most) {
      return ui.toast(t('序列号数量不允许大于盘盈数量!'));
    }
    this.answer();
    this.close();
  }
}

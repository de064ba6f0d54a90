/** The quantity of a detail card, which is written into the row behind the card. */
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { noteCount, writeCell } from './card-row';
import type { Value } from './number-input';
import { limit, StepperControl } from './stepper-control';

export interface QuantityRecord extends Field {
  /** The user is still typing: scripts wait with what they ask the server. */
  isInFocus?: boolean;
  /** The page knows this quantity already: the user has only left the input. */
  isKnown?: boolean;
  /** What a quantity to return started with. */
  initValue?: Value;
}

export class QuantityControl extends StepperControl<QuantityRecord> {
  isChecked = false;
  unreadable = 0;
  readonlyDisplays = ['disabled'];
  /** What the page was told since the input was focused. */
  private told: Value | undefined = undefined;
  /** The quantity at which a button was tapped, until it has done its work. */
  private steppedFrom: number | undefined = undefined;
  /** Takes the note back that a number is being typed. */
  private forget: (() => void) | undefined = undefined;

  created(): void {
    const { datas } = this;
    datas.value = this.written(datas.value);
    datas.currentValue = datas.value ?? '';
    this.beforeValue = datas.value;
    if (datas.title === t('退料数量')) datas.initValue = datas.value;
  }

  /** Scans, answers and the page of the line may have brought another quantity since the user was here. */
  private get known(): Value {
    return this.steppedFrom ?? this.told ?? this.beforeValue;
  }

  hintNames(): string[] {
    return this.rowHintNames();
  }

  /** There is no room for words between the buttons. */
  get placeholder(): string {
    return '';
  }

  written(value: Value): Value {
    return this.hasPlaces ? this.fixed(value) : value;
  }

  // The buttons

  /** A minimum, even one of 0, isn't reached. */
  get floor(): number | undefined {
    const { min } = this.datas;
    return min === undefined || min === null ? undefined : limit(min);
  }

  less(): void {
    const { datas } = this;
    if (!this.readonly && this.floor !== undefined && Number(datas.min) < 0.01) datas.min = 0;
    this.step(() => super.less());
  }

  more(): void {
    this.step(() => super.more());
  }

  private step(take: () => void): void {
    this.steppedFrom = Number(this.datas.value) || 0;
    take();
    this.steppedFrom = undefined;
  }

  // Typing

  focus(): void {
    super.focus();
    this.told = undefined;
  }

  enter(): void {
    const { datas, typed } = this;
    if (!this.forget) return;
    writeCell(datas, this.place.index, this.written(datas.value));
    this.forget = this.told = undefined;
    this.beforeValue = datas.value;
    this.draft = this.digits = typed;
  }

  take(text: string): string | undefined {
    const { digits, cursor } = this;
    const { length } = String(Number(this.datas.value));
    this.digits = undefined;
    return super.take(
      digits && cursor === length && text.length > length ? digits + text.slice(length) : text,
    );
  }

  validate(): void {
    const { datas } = this;
    if (Bill.isOutOfDot(datas)) {
      datas.value = datas.currentValue;
      return;
    }
    this.accept(this.belowMost(datas.value));
    const { place, beforeValue } = this;
    const isNumber = Number(datas.value) > 0;
    this.forget?.();
    this.forget = isNumber ? noteCount(datas, place.index) : undefined;
    if (Number(datas.value) === Number(this.known)) return;
    this.told = datas.value;
    datas.isInFocus = true;
    datas.isKnown = false;
    this.tell('inputtextchange');
    // Whoever has deleted all digits leaves the line as it was.
    if (!isNumber) writeCell(datas, place.index, beforeValue);
  }

  /** A line can't be typed to 0: it holds again what it did. */
  restore(): void {
    super.restore();
    if (String(this.datas.value) === '0') this.datas.value = this.beforeValue;
  }

  format(): void {
    this.msg = '';
    this.restore();
    const { datas } = this;
    const value = this.written(this.plainNumber(datas.value));
    const min = limit(datas.min);
    const max = limit(datas.max);
    if (min && Number(value) < min) {
      ui.toast(`${t('不可低于下限:下限为')}${datas.min}`);
      this.settle(this.written(min));
      if (!isEmpty(datas.initValue)) this.settle(datas.initValue);
    } else if (max && Number(value) > max) this.settleAtMost();
    else this.settle(value);
  }

  settleAtMost(): void {
    const { max } = this.datas;
    ui.toast(`${t('不可高于上限:上限为')}${max}`);
    this.settle(String(max).replace('个个', ''));
  }

  /** Takes a value into the card and its row, and tells the page. */
  settle(value: Value): void {
    const { datas, place, steppedFrom } = this;
    this.forget = this.digits = undefined;
    if (steppedFrom !== undefined) noteCount(datas, place.index, (Number(value) || 0) - steppedFrom);
    datas.isKnown = Number(value) === Number(this.known);
    this.accept(value);
    this.told = value;
    writeCell(datas, place.index, value);
    datas.isInFocus = false;
    this.tell('inputtextchange');
  }
}

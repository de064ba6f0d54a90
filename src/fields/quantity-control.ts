/** The quantity of a detail card, with a button for one less and one for one more. */
import { withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { writeCell } from './card-row';
import { MOST, NumberInput, type Value } from './number-input';

export interface QuantityRecord extends Field {
  /** The user is still typing: scripts wait with what they ask the server. */
  isInFocus?: boolean;
  /** What a quantity to return started with. */
  initValue?: Value;
}

/** A bound as a number; some have a unit behind them. Nothing and 0 are no bounds. */
const limit = (bound: Field['max']) => parseFloat(String(bound)) || 0;

export class QuantityControl extends NumberInput<QuantityRecord> {
  isChecked = false;
  readonlyDisplays = ['disabled'];
  /** The value that the page was told last. */
  lastValue: Value = '';

  created(): void {
    const { datas } = this;
    datas.value = this.written(datas.value);
    datas.currentValue = datas.value ?? '';
    this.lastValue = datas.value;
    if (datas.title === t('退料数量')) datas.initValue = datas.value;
  }

  hintNames(): string[] {
    return this.rowHintNames();
  }

  /** There is no room for words between the buttons. */
  get placeholder(): string {
    return '';
  }

  private written(value: Value): Value {
    return this.hasPlaces ? this.fixed(value) : value;
  }

  // The buttons

  less(): void {
    if (this.readonly) return;
    const { datas } = this;
    const value = this.stepped(-1);
    const isBounded = datas.min !== undefined && datas.min !== null;
    if (isBounded && Number(datas.min) < 0.01) datas.min = 0;
    if (isBounded && Number(value) <= limit(datas.min)) ui.toast(`${t('不可低于下限:下限为')}${datas.min}`);
    else this.settle(value);
  }

  more(): void {
    if (this.readonly) return;
    const value = this.stepped(1);
    const max = limit(this.datas.max);
    if (max && Number(value) > max) this.settleAtMost();
    else this.settle(this.belowMost(value));
  }

  private stepped(by: 1 | -1): Value {
    const value = (Number(this.datas.value) || 0) + by;
    return this.written(withoutNoise(value));
  }

  // Typing

  validate(): void {
    const { datas } = this;
    if (Bill.isOutOfDot(datas)) {
      datas.value = datas.currentValue;
      return;
    }
    this.accept(this.belowMost(datas.value));
    if (Number(datas.value) === Number(this.lastValue)) return;
    this.lastValue = datas.value;
    datas.isInFocus = true;
    this.tell('inputtextchange');
  }

  private belowMost(value: Value): Value {
    if (!(Number(value) > MOST)) return value;
    ui.toast(t('不可高于上限:999999999999'));
    return this.datas.currentValue;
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

  private settleAtMost(): void {
    const { max } = this.datas;
    ui.toast(`${t('不可高于上限:上限为')}${max}`);
    this.settle(String(max).replace('个个', ''));
  }

  /** Takes a value into the card and its row, and tells the page. */
  private settle(value: Value): void {
    this.accept(value);
    this.lastValue = value;
    writeCell(this.datas, this.place.index, value);
    this.datas.isInFocus = false;
    this.tell('inputtextchange');
  }
}

/** A number, such as a quantity, with a minus and a plus button. */
import { withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { MOST, NumberInput, type Value } from './number-input';

/** A bound as a number; some have a unit behind them. Nothing and 0 are no bounds. */
export const limit = (bound: Field['max']) => parseFloat(String(bound)) || 0;

export class StepperControl<Record extends Field = Field> extends NumberInput<Record> {
  /** What a value counts as that is no number. */
  unreadable = 1;

  created(): void {
    super.created();
    this.dropTinyMinimum();
    const { datas } = this;
    const isNumber = !isEmpty(datas.value) && !Number.isNaN(Number(datas.value));
    if (isNumber && this.hasPlaces && !window.isCustomField(datas.dbname)) {
      datas.value = this.fixed(datas.value);
    }
    datas.oldValue = datas.currentValue = datas.value ?? '';
  }

  /** The default is what the server holds now. */
  takeDefaults(): void {
    const { datas, hasOwnDefault } = this;
    const { defvalue } = datas;
    datas.value ??= '';
    if (!hasOwnDefault) return;
    if (!window.isCustomField(datas.dbname)) datas.value = Number(defvalue) ? defvalue : datas.value;
    else if (!isEmpty(defvalue)) datas.value = datas.text = defvalue;
  }

  get suffix(): string {
    return this.datas.unit || this.datas.remark || '';
  }

  // The buttons

  less(): void {
    if (this.readonly) return;
    const { floor } = this;
    const value = this.stepped(-1);
    if (floor !== undefined && Number(value) <= floor) {
      ui.toast(`${t('不可低于下限:下限为')}${this.datas.min}`);
    } else this.settle(floor === undefined && Number(value) < 0 ? this.written(0) : value);
  }

  more(): void {
    if (this.readonly) return;
    const value = this.stepped(1);
    const max = limit(this.datas.max);
    if (max && Number(value) > max) this.settleAtMost();
    else this.settle(this.belowMost(value));
  }

  protected stepped(by: 1 | -1): Value {
    const number = Number(this.datas.value ?? '');
    return this.written(withoutNoise((Number.isNaN(number) ? this.unreadable : number) + by));
  }

  /** The button stops above this value; without one it stops at 0. */
  get floor(): number | undefined {
    return limit(this.datas.min) || undefined;
  }

  /** The decimals come when the input is left. */
  written(value: Value): Value {
    return value;
  }

  belowMost(value: Value): Value {
    if (!(Number(value) > MOST)) return value;
    ui.toast(t('不可高于上限:999999999999'));
    return this.datas.currentValue;
  }

  /** Steps end at the last whole number; the rest can be typed. */
  settleAtMost(): void {
    const { datas } = this;
    ui.toast(`${t('不可高于上限:上限为')}${datas.max}`);
    this.settle(Math.floor(limit(datas.max)));
    datas.currentValue = datas.max ?? '';
  }

  /** Takes the value that a button has led to. */
  settle(value: Value): void {
    this.accept(value);
  }

  // Typing

  finished(value: Value): Value {
    return this.belowMost(this.bounded(this.rounded(value)));
  }

  get isMissing(): boolean {
    return super.isMissing && isEmpty(this.datas.defvalue);
  }
}

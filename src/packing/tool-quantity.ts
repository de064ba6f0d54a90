/** How many of a tool are needed. What is entered counts at once. */
import { isEmpty } from '@/document/values';
import { formHeader } from '@/fields/form';
import { field } from '@/fields/field';
import type { Value } from '@/fields/number-input';
import PnumBox from '@/fields/PnumBox.vue';
import { limit, StepperControl } from '@/fields/stepper-control';
import { t } from '@/shell/language';

export class ToolQuantity extends StepperControl {
  isChecked = false;
  unreadable = 0;
  readonlyDisplays: string[] = [];

  created(): void {
    const { datas } = this;
    // A minimum below 0.01, even a negative one, counts as 0: 0.005 becomes 0.
    if (!isEmpty(datas.min) && Number(datas.min) < 0.01) datas.min = 0;
    if (this.hasPlaces) datas.value = this.fixed(datas.value);
    datas.currentValue = datas.value ?? '';
  }

  get hasPlaces(): boolean {
    return Boolean(Number(this.datas.numbit) || Number(formHeader().numberbit));
  }

  /** The least quantity isn't reached. */
  get floor(): number | undefined {
    const { min } = this.datas;
    // An unset minimum must stay apart from 0, because a floor of 0 makes format refuse a zero.
    return isEmpty(min) ? undefined : limit(min);
  }

  written(value: Value): Value {
    return this.fixed(value);
  }

  accept(value: Value): void {
    super.accept(value);
    // Told after the value is accepted, so that the listener reads the new one.
    this.tell('inputtextchange');
  }

  settleAtMost(): void {
    const { max } = this.datas;
    ui.toast(`${t('不可高于上限:上限为')}${max}`);
    this.accept(max);
  }

  validate(): void {
    const { datas } = this;
    if (Bill.isOutOfDot(datas)) datas.value = datas.currentValue;
    else this.accept(this.belowMost(datas.value));
  }

  format(): void {
    this.restore();
    const { datas, floor } = this;
    // Text that is no number becomes 0, and so does a negative number.
    const number = Math.max(0, Number(datas.value) || 0);
    // The check below tests this for truth, so 0 or undefined means no maximum.
    const max = limit(datas.max);
    // The second half catches 0 at a floor of 0, which isn't below it: the user is told, and 0 + 1
    // is taken.
    if (floor !== undefined && (number < floor || (!number && !floor))) {
      ui.toast(`${t('不可低于下限:下限为')}${datas.min}`);
      this.accept(this.written(floor + 1));
    } else if (max && number > max) this.settleAtMost();
    else this.accept(this.hasPlaces ? this.fixed(number) : number);
  }
}

export const ToolStepper = field(ToolQuantity, PnumBox);

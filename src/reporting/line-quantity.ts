/** The quantities on the page with the lines of a report. The page reckons with each key. */
import { fixedDecimals, withoutNoise, withoutThousands } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import ChangeNum from '@/fields/ChangeNum.vue';
import { field } from '@/fields/field';
import { formHeader } from '@/fields/form';
import InputRow from '@/fields/InputRow.vue';
import { IntegerControl } from '@/fields/integer-control';
import type { Value } from '@/fields/number-input';
import { StepperControl } from '@/fields/stepper-control';
import { t } from '@/shell/language';

/** The quantity that a value stands for, with the decimals of the page. */
export const writtenQuantity = (value: unknown): string =>
  fixedDecimals(Number(withoutThousands(value)) || 0, formHeader().numberbit);

/** A quantity has no upper bound, and a lower one only where the server names it. */
class SteppedQuantity extends StepperControl {
  isChecked = false;

  created(): void {
    this.datas.currentValue = this.datas.value ?? '';
  }

  private step(by: 1 | -1): void {
    const { min, value } = this.datas;
    const stepped = withoutNoise((Number(value) || 0) + by);
    if (by < 0 && !isEmpty(min) && stepped < Number(min)) ui.toast(`${t('不可低于下限:')}${min}`);
    else this.settle(writtenQuantity(stepped));
  }
  less(): void {
    if (!this.readonly) this.step(-1);
  }
  more(): void {
    if (!this.readonly) this.step(1);
  }

  settle(value: Value): void {
    this.accept(value);
    this.emit('changeitem', { msg: value, index: this.place.index });
  }

  /** What is typed stays as it is until the input is left. */
  validate(): void {
    this.settle(this.datas.value);
  }
  format(): void {
    this.restore();
    if (!this.readonly) this.settle(writtenQuantity(this.datas.value));
  }
}

class WholeQuantity extends IntegerControl {
  format(): void {
    super.format();
    if (!this.readonly) this.datas.value = this.datas.text = writtenQuantity(this.datas.value);
  }
}

export const quantityFields = {
  'pnum-box': field(SteppedQuantity, ChangeNum),
  'int-box': field(WholeQuantity, InputRow),
};

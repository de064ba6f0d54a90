/** How many of a part a repair takes. Each tap on a button, and each entry that is left, goes to the page. */
import { withoutNoise } from '@/document/numbers';
import { field } from '@/fields/field';
import PnumBox from '@/fields/PnumBox.vue';
import { StepperControl } from '@/fields/stepper-control';
import { t } from '@/shell/language';

/** A number, or its beginning. */
const TYPED = /^-?(?:\d+(?:\.\d+)?)?$/;

export class PartQuantity extends StepperControl {
  override isChecked = false;

  override created() {
    this.datas.currentValue = this.datas.value ?? '';
  }
  override get label(): string {
    return t('数量');
  }

  override less() {
    this.step(-1);
  }
  override more() {
    this.step(1);
  }
  private step(by: number) {
    const value = withoutNoise((Number(this.datas.value) || 0) + by);
    if (this.bounded(value) !== value) return;
    this.datas.value = value;
    this.changed();
  }

  /** The number is changed, not typed anew. */
  override focus() {}
  override take(text: string): string | undefined {
    const { datas } = this;
    const typed = text.trim();
    if (TYPED.test(typed)) {
      if (this.bounded(typed) === typed) datas.value = datas.currentValue = typed;
      return undefined;
    }
    // Decimals may follow, or have just been deleted.
    const number = String(datas.value);
    if (typed === `${number}.` || (typed.endsWith('.') && typed === number.slice(0, -1))) return typed;
    datas.value = datas.currentValue;
    return undefined;
  }
  override format() {
    this.draft = undefined;
    this.changed();
  }
}

export const PartStepper = field(PartQuantity, PnumBox);

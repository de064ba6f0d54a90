/** The quantity on a card. Whatever bounds it has count, also one of 0, and what is typed stays as it is. */
import { withoutNoise } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { StepperControl } from '@/fields/stepper-control';

/** What may be typed. A point has digits on both sides. */
const accepted = /^[-+]?(?:\d+\.?\d+|[1-9]*|0)$/;

export class DocumentQuantity extends StepperControl {
  override isChecked = false;

  override created(): void {
    this.datas.currentValue = this.datas.value ?? '';
  }

  private isWithin(value: number): boolean {
    const { min, max } = this.datas;
    const isLow = !isEmpty(min) && value < Number(min);
    const isHigh = !isEmpty(max) && value > Number(max);
    if (isLow) ui.toast(`不可低于下限:${min}`);
    else if (isHigh) ui.toast(`不可高于上限:${max}`);
    return !isLow && !isHigh;
  }

  private step(by: number): void {
    const value = withoutNoise((Number(this.datas.value) || 0) + by);
    if (this.isWithin(Number(value))) this.accept(value);
  }
  override less(): void {
    this.step(-1);
  }
  override more(): void {
    this.step(1);
  }

  override focus(): void {}
  override format(): void {}
  override take(text: string): undefined {
    const typed = text.trim();
    if (!accepted.test(typed)) this.accept(this.datas.currentValue);
    else if (this.isWithin(Number(typed))) this.accept(typed);
    else this.datas.value = typed;
  }
}

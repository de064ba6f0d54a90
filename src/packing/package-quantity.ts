/** How many pieces of a product are in the package: never none, and never as few as its lower limit. */
import { writeCell } from '@/fields/card-row';
import { limit } from '@/fields/stepper-control';
import { QuantityControl } from '@/fields/quantity-control';
import type { Value } from '@/fields/number-input';
import { t } from '@/shell/language';

export class PackageQuantity extends QuantityControl {
  override get floor(): number {
    const { min } = this.datas;
    if (!(limit(min) >= 0.01)) this.datas.min = 0;
    return limit(this.datas.min);
  }

  /** A scan may bring the cards anew while a quantity is being typed. */
  override validate(): void {
    super.validate();
    writeCell(this.datas, this.place.index, this.datas.value);
  }

  /** The buttons lead to whole numbers where the page has no decimals. */
  protected override stepped(by: 1 | -1): Value {
    return this.fixed(super.stepped(by));
  }

  override format(): void {
    const { datas, floor } = this;
    const number = Number(this.plainNumber(datas.value));
    if (!(number > 0)) {
      ui.toast(t('必须大于0'));
      this.draft = undefined;
      this.settle(1);
    } else if (floor && number <= floor) {
      ui.toast(`${t('不可低于下限:下限为')}${datas.min}`);
      this.draft = undefined;
      this.settle(datas.min);
    } else super.format();
  }
}

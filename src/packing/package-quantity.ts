/** How many pieces of a product are in the package: never none, and never as few as its lower limit. */
import { writeCell } from '@/fields/card-row';
import { limit } from '@/fields/stepper-control';
import { QuantityControl } from '@/fields/quantity-control';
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

  override format(): void {
    const number = Number(this.plainNumber(this.datas.value));
    if (!(number > 0)) {
      ui.toast(t('必须大于0'));
      this.draft = undefined;
      return this.settle(1);
    }
    if (this.floor && number === this.floor) ui.toast(`${t('不可低于下限:下限为')}${this.datas.min}`);
    return super.format();
  }
}

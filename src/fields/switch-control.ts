import { isEmpty } from '@/document/values';
import { FieldControl, isBlank } from './field-control';

/** The switch: its value is 1 or 0. Whoever sees it can turn it. */
export class SwitchControl extends FieldControl {
  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.datas.value = this.startValue;
  }

  get isOn(): boolean {
    return Number(this.datas.value) === 1;
  }

  changeValue(): void {
    this.datas.value = this.isOn ? 0 : 1;
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

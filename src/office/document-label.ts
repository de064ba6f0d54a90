/** A choice whose options stand side by side as labels. */
import { isEmpty } from '@/document/values';
import { FieldControl } from '@/fields/field-control';
import { hasValue, optionsOf } from '@/fields/options';
import type { FieldOption } from '@/shell/page-document';

export class LabelControl extends FieldControl {
  override isChecked = false;

  get options(): FieldOption[] {
    return optionsOf(this.datas);
  }

  /** Another component may have shown the field before, and what was chosen there stays. */
  override created(): void {
    const { datas, options } = this;
    const { defvalue } = datas;
    datas.isSetUp = true;
    if (options.some((option) => this.isChosen(option))) return;
    const named = options.filter((option) => hasValue(option, defvalue)).pop();
    const first = defvalue === '' || defvalue === 0 ? options[0] : undefined;
    const chosen = named ?? first;
    if (chosen) this.labelClick(chosen);
  }

  isChosen(option: FieldOption): boolean {
    return !isEmpty(this.datas.value) && hasValue(option, this.datas.value);
  }

  /** The page hears of the user's taps alone. */
  labelClick({ v }: FieldOption, isTapped = false): void {
    this.datas.value = v;
    if (isTapped) this.emit('fieldscallback', this.datas);
  }
}

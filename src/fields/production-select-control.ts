/** The single choice of production reports: where there are options, it always holds one of them. */
import { cellContent, isEncoded } from '@/document/cells';
import { isEmpty, isSet } from '@/document/values';
import type { Field, FieldOption } from '@/shell/page-document';
import { chosenOption, optionsOf } from './options';
import { SelectControl } from './select-control';
import { withWageShare } from './special-selects';

/** The scans that have a button here. */
const scans = ['getIntoCkScanfPage', 'getIntoGXScanfPage'];

export class ProductionSelectControl extends SelectControl {
  requiredWhenShown = ['returnProc', 'newApprovers'];

  get showsUnitTitle(): boolean {
    return false;
  }

  takeDefaults(): void {
    const { datas } = this;
    if (isEmpty(datas.value)) datas.value = this.startValue;
    if (isEncoded(datas.defvalue)) {
      const { value, text, source } = cellContent(datas.defvalue);
      datas.text = (text as Field['text']) || source?.options?.[1]?.n || '';
      datas.value = datas.defvalue = value as Field['value'];
    }
    this.hold(this.namedOption);
  }

  /** Takes an option, or else the first one. */
  private hold(option: FieldOption | undefined = optionsOf(this.datas)[0]): void {
    if (option) Object.assign(this.datas, { text: option.n, value: option.v });
  }

  protected get followed(): unknown[] {
    return [this.datas.text];
  }

  protected followValue(): void {
    const { datas } = this;
    const { value, text, dbname } = datas;
    const isNone = Number(value) === 0 && dbname !== 'IsScrapKuin';
    if (isSet(text) && !isEmpty(value) && !isNone) datas.text = chosenOption(datas)?.n ?? text;
    else this.hold(chosenOption(datas));
    if (isEmpty(datas.value)) datas.value = this.startValue;
  }

  get readonly(): boolean {
    return this.readonlyDisplays.includes(this.datas.display ?? '');
  }

  get suffix(): string {
    return '';
  }

  get offersScan(): boolean {
    return super.offersScan && scans.some((name) => this.datas.remark?.includes(name));
  }

  get sharedScans(): string[] {
    return ['scanBillSelectBoxMessage'];
  }

  hintNames(): string[] {
    return [];
  }

  changeStatus(isOpen: boolean): void {
    // The keyboard would cover the options.
    if (isOpen) (document.activeElement as HTMLElement | null)?.blur();
    this.showOptions = isOpen && this.opens;
  }

  select(option: FieldOption): void {
    this.showOptions = false;
    this.keepBefore(option);
    this.followChoice(option);
    Object.assign(this.datas, { text: option.n, value: String(option.v) });
    this.tell(option);
  }

  protected tellOfField(): void {
    this.emit('applytypecallback', this.datas);
  }
}

const ProductionWageShare = withWageShare(ProductionSelectControl);

export const specialProductionSelect = ({ dbname }: Field) =>
  dbname === 'WageShareRole' ? ProductionWageShare : undefined;

/**
 * Number fields of pages that compute for themselves: attendance, quality checks and production reports. What a number
 * is made up of can be edited where its unit says so.
 */
import { fixedDecimals } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, Flag } from '@/shell/page-document';
import { isBlank } from './field-control';
import { MOST, NumberInput, type Value } from './number-input';

interface DetailedRecord extends Field {
  /** The row offers its details. */
  clickable?: Flag;
}

export class DetailedNumber extends NumberInput<DetailedRecord> {
  created(): void {
    super.created();
    const { datas } = this;
    datas.value = this.written(datas.value);
    datas.currentValue = datas.value ?? '';
  }

  /** The value with which the field starts. */
  written(value: Value): Value {
    return this.fixedAtFirst(value);
  }

  /** The unit stands before the markup of the button. */
  get suffix(): string {
    return (this.datas.unit ?? '').split('<')[0]!;
  }

  get hasDetails(): boolean {
    return Boolean(this.datas.unit?.includes(t('编辑')));
  }

  get canEdit(): boolean {
    return true;
  }

  editDetail(): void {
    if (this.canEdit) this.emit('editdetail', this.datas, this.place.index);
  }
}

/** Starts from its default, whatever the server says that it holds, and keeps its changes to itself. */
export class DefaultNumberControl extends DetailedNumber {
  takeDefaults(): void {
    this.datas.value = this.datas.defvalue;
  }

  written(value: Value): Value {
    return isSet(this.datas.numbit) ? this.fixed(value) : fixedDecimals(Number(value) || 0);
  }

  validate(): void {
    const { datas } = this;
    this.accept(Bill.isOutOfDot(datas) ? datas.currentValue : datas.value);
  }

  finished(value: Value): Value {
    return isSet(this.datas.numbit) ? this.fixed(this.plainNumber(value)) : this.plainNumber(value);
  }

  tell(): void {}
}

/** On attendance forms and quality checks. */
export class NumberTextControl extends DetailedNumber {
  /** A locked number can still be typed over, but stays as it was typed. */
  get isPlain(): boolean {
    return ['readonly', 'hidden', 'disedit'].includes(this.datas.display ?? '');
  }

  /** What is typed is text. A number has been worked out by the page, and shows with the decimals of the field. */
  private get shown(): string {
    const { value } = this.datas;
    return typeof value === 'number' ? this.fixedAtFirst(value) : String(value ?? '');
  }

  get typed(): string {
    return this.draft ?? this.shown;
  }

  set typed(text: string) {
    super.typed = text;
  }

  get plainText(): Value {
    return this.shown;
  }

  created(): void {
    const { datas } = this;
    if (datas.edit === false) datas.display = 'readonly';
    // Markup with another purpose is no unit.
    if (/[<>]/.test(datas.unit ?? '') && !this.hasDetails) datas.unit = '';
    super.created();
  }

  /** The default is what the server holds now. */
  takeDefaults(): void {
    const { datas } = this;
    if (this.hasOwnDefault && !isEmpty(datas.defvalue)) datas.value = datas.text = datas.defvalue;
    super.takeDefaults();
  }

  get suffix(): string {
    return super.suffix || (this.datas.unit ? '' : (this.datas.remark ?? ''));
  }

  finished(value: Value): Value {
    return this.atMost(this.rounded(value), MOST);
  }

  /** An input also ends when its field goes out of sight: then nothing follows from it. */
  ended(isTold: boolean): void {
    if (!isTold && !this.hidden) this.changed();
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

/** On production reports. */
export class ProductionNumberControl extends DetailedNumber {
  isChecked = false;
  readonlyDisplays = ['readonly', 'disedit'];

  get readonly(): boolean {
    return super.readonly || this.datas.visiblepredisplay === 'disedit';
  }

  takeDefaults(): void {
    const { datas } = this;
    const { dbname, value, defvalue } = datas;
    const isOpen = window.isCustomField(dbname) && this.hasOwnDefault ? !isEmpty(defvalue) : isEmpty(value);
    datas.value = datas.text = this.written(isOpen ? defvalue : value);
  }

  written(value: Value): Value {
    if (window.isCustomField(this.datas.dbname)) return value;
    return this.hasPlaces ? super.written(value) : Number(value) || 0;
  }

  get suffix(): string {
    return '';
  }

  get canEdit(): boolean {
    return isSet(this.datas.clickable);
  }

  validate(): void {
    this.accept(this.datas.value);
    this.changed();
  }

  /** The page adds its rows up. */
  changed(): void {
    this.emit('sumdata', this.datas.value);
  }

  finished(value: Value): Value {
    return this.rounded(value || 0);
  }
}

/** How wages are shared. The default is what the server holds now. */
export class WageShareControl extends ProductionNumberControl {
  takeDefaults(): void {
    const { datas } = this;
    if (this.hasOwnDefault && !isEmpty(datas.defvalue)) datas.value = datas.defvalue;
  }

  get suffix(): string {
    return this.datas.unit ?? '';
  }
}

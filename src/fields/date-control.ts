/** The date fields: one date, a time or a month, and a range of dates. */
import { isSet } from '@/document/values';
import { fieldCallback } from '@/document/field-callback';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { dateFormat, type DateRecord, pickDate, timeOf } from './date-picker';
import { FieldControl, isBlank } from './field-control';
import { formField } from './form';

/** Other displays than these only look closed. */
const opensPicker = ({ display = '' }: DateRecord) => !['readonly', 'disabled'].includes(display);

export class DateControl extends FieldControl<DateRecord> {
  created(): void {
    this.datas.isBxFirst = Boolean(window.newApp?.isBxFirst);
    super.created();
  }

  /** The text stays as it came. */
  takeDefaults(): void {
    if (!this.datas.value) this.datas.value = this.startValue;
  }

  // How it is shown

  /** The periods of a claim for expenses are asked for on a later step. */
  get required(): boolean {
    return super.required && !(this.datas.dbname === 'FeeDate' && this.datas.isBxFirst);
  }

  get remark(): string {
    return this.datas.remark ?? '';
  }

  get suffix(): string {
    return '';
  }

  get opens(): boolean {
    return opensPicker(this.datas);
  }

  // Picking

  get format(): ReturnType<typeof dateFormat> {
    return dateFormat(this.datas);
  }

  get limits(): { start: number | ''; end: number | '' } {
    const { startV, endV } = this.datas;
    return { start: timeOf(startV) ?? this.earliest, end: timeOf(endV) ?? '' };
  }

  /** The date of a birth: the form has a field for the age, too. */
  private get isBirth(): boolean {
    return this.datas.uitype === 'bill.action.setage({@age})';
  }

  get earliest(): number | '' {
    return this.isBirth ? Date.UTC(1900, 0, 1) : '';
  }

  openDateBox(): void {
    if (!this.opens) return;
    const { value, defvalue, dbname, id = '' } = this.datas;
    const isOwnField = (dbname || id).includes('Field_');
    const request = {
      type: this.format,
      title: isOwnField ? t('时间设置') : this.label,
      value: timeOf(value || defvalue) ?? Date.now(),
      ...this.limits,
    };
    pickDate(this, request, (field, date) => field.take(date));
  }

  take(date: string): void {
    const { datas, place } = this;
    const { dbname } = datas;
    const callback = fieldCallback(datas);
    datas.value = date;
    this.noteEntry();
    if (this.isBirth) window.updateFieldByKeys({ age: new Date().getFullYear() - parseInt(date, 10) });
    const choice = { dbname, n: dbname, v: date, ...(callback && { callback }) };
    this.emit('applytimecallback', choice);
    this.emit('inputtextchange', datas, place.index);
  }

  // Checks

  get isMissing(): boolean {
    return isSet(this.datas.visible) && isBlank(this.datas.value);
  }

  missingMessage(): string {
    const periods = this.datas.dbname === 'FeeDate' && formField('IsMultiplePeriods_Html')?.title;
    return super.missingMessage(periods || this.label);
  }
}

/** On production reports. */
export class ProductionDateControl extends DateControl {
  get required(): boolean {
    return false;
  }

  get format(): DateControl['format'] {
    return super.format === 'yyyy-MM' ? 'yyyy-MM-dd' : super.format;
  }

  get limits(): DateControl['limits'] {
    return { start: this.earliest, end: '' };
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

export type Side = 'startV' | 'endV';

/** The record holds both dates joined by ",", as they are posted, and each by itself. */
export class DateRangeControl extends FieldControl<DateRecord> {
  takeDefaults(): void {
    const { datas } = this;
    datas.value = datas.value || this.startValue || ',';
    // What is shown is what is posted.
    if (datas.value === ',') datas.value = `${datas.startV ?? ''},${datas.endV ?? ''}`;
  }

  get suffix(): string {
    return '';
  }

  get opens(): boolean {
    return opensPicker(this.datas);
  }

  get dates(): Record<Side, string> {
    const [startV = '', endV = ''] = String(this.datas.value ?? '').split(',');
    return { startV, endV };
  }

  openDateBox(side: Side): void {
    if (!this.opens) return;
    const request = {
      type: 'yyyy-MM-dd',
      title: this.label,
      value: timeOf(this.dates[side]) ?? Date.now(),
      ...this.limits(side),
    } as const;
    pickDate(this, request, (field, date) => field.take(side, date));
  }

  /** Neither date may pass the other. */
  limits(side: Side): DateControl['limits'] {
    const { startV, endV } = this.dates;
    return {
      start: (side === 'endV' && timeOf(startV)) || '',
      end: (side === 'startV' && timeOf(endV)) || '',
    };
  }

  take(side: Side, date: string): void {
    const dates = { ...this.dates, [side]: date };
    const { startV, endV } = dates;
    if (startV && endV && startV > endV) ui.toast(t('开始时间不能晚于结束时间'));
    this.keep(dates);
  }

  keep(dates: Record<Side, string>): void {
    Object.assign(this.datas, dates, { value: `${dates.startV},${dates.endV}` });
  }

  /** The fields of its group, where the page gives the place of that in the form. */
  protected get group(): Field[] | undefined {
    return window.newApp?.bill?.groups?.[this.place.index ?? -1]?.fields;
  }

  /** A term may be unlimited: another field of the group says so. */
  get isMissing(): boolean {
    const isUnlimited = this.group?.some(
      (field) => field.title === t('有效期限') && String(field.value) === '1',
    );
    return !isUnlimited && this.datas.value === ',';
  }
}

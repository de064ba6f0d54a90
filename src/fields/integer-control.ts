/** The field for whole numbers. It holds to its bounds with each key. */
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import { isBlank } from './field-control';
import { formHeader } from './form';
import type { Keypad } from './input-control';
import { NumberInput, type Value } from './number-input';

/** Nine digits. */
const MOST = 999999999;

export class IntegerControl extends NumberInput {
  /** What has been typed so far, while the input shows the least number that is allowed in its place. */
  private low = '';

  created(): void {
    super.created();
    this.dropTinyMinimum();
    const { datas } = this;
    datas.value = this.written();
    datas.oldValue = datas.value ?? '';
  }

  takeDefaults(): void {
    const { datas } = this;
    const { value, numbit, defvalue } = datas;
    const isNone = !Number(value) && !isSet(numbit) && !this.isTerm;
    if (window.isCustomField(datas.dbname)) this.takeCustomDefault();
    else if (isNone || value === undefined || value === null) datas.value = defvalue ?? '';
  }

  /** The days of a payment term, which may have none yet. */
  private get isTerm(): boolean {
    return this.datas.dbname?.toLowerCase() === 'fkdays';
  }

  private written(): Value {
    const { value, dbname, numbit } = this.datas;
    if (window.isCustomField(dbname)) return isEmpty(formHeader().numberbit) ? value : this.fixed(value);
    if (isSet(numbit)) return this.fixed(value);
    return this.isTerm ? value : Number(value) || 0;
  }

  get keypad(): Keypad {
    return 'tel';
  }

  get suffix(): string {
    return this.datas.unit || this.datas.remark || '';
  }

  take(text: string): string | undefined {
    const typed = this.goOn(text).slice(0, Number(this.datas.maxl) || undefined);
    const draft = super.take(typed);
    const value = Number(this.datas.value);
    if (Number(typed) < value) this.low = typed;
    // A digit that led too high is dropped; those before it stay.
    else if (!(Number(typed) > value)) this.low = '';
    // The number of "2." is 2 already, but decimals may follow.
    return draft ?? (typed.includes('.') && Number(typed) === value ? typed : undefined);
  }

  /** A key adds to what was typed, or deletes its end, whatever the input shows in its place. */
  private goOn(text: string): string {
    const { low } = this;
    const shown = String(this.datas.value);
    if (low && text.startsWith(shown)) return low + text.slice(shown.length);
    return low && text === shown.slice(0, -1) ? low.slice(0, -1) : text;
  }

  validate(): void {
    const { datas } = this;
    if (isEmpty(datas.value)) return;
    const number = Number(this.withinBounds(datas.value)) || 0;
    this.settle(number || datas.dbname !== 'fkdays' ? number : 1);
  }

  private withinBounds(value: Value): Value {
    const { min, max, oldValue } = this.datas;
    const number = Number(value);
    if (number > MOST) return oldValue;
    if (Number(min) && number < Number(min)) {
      ui.toast(`${t('不可低于下限')}:${min}`);
      return min;
    }
    if (!Number(max) || number <= Number(max)) return value;
    ui.toast(`${t('不可高于上限')}:${max}`);
    return oldValue;
  }

  private settle(value: Value): void {
    const { datas, place } = this;
    datas.value = value;
    datas.text = String(value ?? '');
    datas.oldValue = value ?? '';
    this.emit('inputtextchange', datas, place.index);
    this.emit('changeitem', { msg: value, index: place.index });
  }

  format(): void {
    this.low = '';
    const wasEmptied = isEmpty(this.datas.value);
    this.restore();
    // The page has computed with what was typed before.
    if (wasEmptied && !isEmpty(this.datas.value)) this.settle(this.datas.value);
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

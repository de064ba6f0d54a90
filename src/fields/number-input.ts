/**
 * What all inputs for numbers share: the focus empties them, they keep to their decimals and bounds while one
 * types, and they write the number out when they are left. Components differ in what they override.
 */
import { watchEffect } from 'vue';
import { fixedDecimals, withoutThousands } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { formHeader } from './form';
import { InputControl, isNothing, type Keypad } from './input-control';

export type Value = Field['value'];

/** No number may be greater. */
export const MOST = 999999999999;

/** Some devices take the focus away and give it back within this time: nothing was typed by then. */
export const BOUNCE = 500;

/** Where a record has numbers that may come with thousands separators. */
const numbersIn = ['value', 'text', 'defvalue', 'defaultVal', 'min', 'max'] as const;

/** Numbers such as "1e5" count as 0. */
const EXPONENT = /^\d+\.?\d*e[+-]?(\d*)$/i;

/** The number in a text, which may have a currency or a unit around it; nothing where there are several. */
function numberIn(text: string): string | undefined {
  const whole = text.replace(/[,\s](?=\d{3})/g, '');
  const [, number] = /^[^\d.-]*(-?\d*\.?\d*)[^\d.]*$/.exec(whole) ?? [];
  // ".5" is a half.
  return number?.replace(/^-?(?=\.)/, '$&0');
}

export class NumberInput<Record extends Field = Field> extends InputControl<Record> {
  /** When the input was focused. */
  currentTime = 0;
  /** What was typed until it counted as entered. Further digits go on from there, whatever the input shows by then. */
  digits: string | undefined = undefined;
  /** For how long the input takes no notice of being left untouched. */
  bounce = 0;
  /** The record is a copy that an answer of the server has changed. */
  protected readonly isRenewed = isSet(this.datas.isSetUp);

  constructor(...given: ConstructorParameters<typeof InputControl<Record>>) {
    super(...given);
    this.dropSeparators();
  }

  /** Answers, picked rows and scripts may set other numbers later. Whoever reads them next needs them plain. */
  follow(): void {
    watchEffect(() => this.dropSeparators(), { flush: 'sync' });
  }

  private dropSeparators(): void {
    const { datas } = this;
    for (const member of numbersIn) {
      const sent = datas[member];
      const plain = withoutThousands(sent);
      if (plain !== sent && !this.keepsSeparators(member)) datas[member] = plain as string;
    }
  }

  /** Whether a number stays as it was sent. */
  protected keepsSeparators(_member: keyof Field): boolean {
    return false;
  }

  get keypad(): Keypad {
    return 'decimal';
  }

  /** The bounds of a number say nothing of its length. */
  get maxlength(): undefined {
    return undefined;
  }

  get hasPlaces(): boolean {
    return !isEmpty(this.datas.numbit) || !isEmpty(formHeader().numberbit);
  }

  /** A number with the decimals of the field, or else those of the page. */
  fixed(value: unknown): string {
    return fixedDecimals(
      Number(value) || 0,
      Number(this.datas.numbit) || Number(formHeader().numberbit) || 0,
    );
  }

  get isPercentage(): boolean {
    return `${this.datas.unit}${this.datas.remark}`.includes('%');
  }

  /** A number with the decimals that it starts with: percentages have some of their own. */
  fixedAtFirst(value: unknown): string {
    if (!this.isPercentage) return this.fixed(value);
    return fixedDecimals(Number(value) || 0, Number(this.datas.ratebit) || formHeader().ratebit);
  }

  /** A field that the company defined starts with its default, unless the server says that it was filled in. */
  takeCustomDefault(): void {
    const { datas } = this;
    const isOpen = this.hasOwnDefault && !isSet(datas.valfilled);
    if (isOpen && !isNothing(datas.defvalue)) datas.value = datas.text = datas.defvalue;
  }

  /** A minimum next to nothing only says that the number isn't negative, which holds anyway. */
  dropTinyMinimum(): void {
    if (/1e-/i.test(String(this.datas.min))) this.datas.min = 0;
  }

  /** What may be typed at most. */
  get most(): number {
    const { max, isMaxLate } = this.datas;
    return isMaxLate ? MOST : Math.min(Number(max) || MOST, MOST);
  }

  // Typing

  focus(): void {
    this.currentTime = Date.now();
    this.datas.currentValue = this.datas.value ?? '';
    this.clear();
  }

  /** Whether a number has been typed since the focus emptied the input. */
  get isTyped(): boolean {
    return this.wasTyped && this.draft === undefined;
  }

  take(text: string): string | undefined {
    const [, power] = EXPONENT.exec(text) ?? [];
    const number = power ? '0' : numberIn(text);
    if (number === undefined) return undefined;
    const isBegun = number === '' || number === '-';
    this.datas.value = isBegun ? '' : number;
    this.validate();
    if (power !== undefined) return text;
    return isBegun ? number : undefined;
  }

  validate(): void {
    const { datas } = this;
    if (this.refusesDecimals()) {
      this.accept(datas.currentValue);
      return;
    }
    this.accept(Number(datas.value) > this.most ? datas.currentValue : datas.value);
    this.changed();
  }

  /** Whether what was typed has more decimals than it may have; the user is told. */
  protected refusesDecimals(): boolean {
    return Bill.isOutOfDot(this.datas);
  }

  /** The page computes with each new number. */
  changed(): void {
    this.tell('inputtextchange');
  }

  /** Takes a value for good; the next one that is refused gives way to it. */
  accept(value: Value): void {
    this.datas.value = this.datas.text = value;
    this.datas.currentValue = value ?? '';
  }

  tell(event: string): void {
    this.emit(event, this.datas, this.place.index, this.place.rowindex);
  }

  // Leaving

  format(): void {
    const { datas } = this;
    const told = datas.value;
    const isUntouched = this.draft === '' && datas.value === this.beforeValue;
    const isBounce = isUntouched && Date.now() - this.currentTime < this.bounce;
    this.restore();
    if (this.readonly || isBounce) return;
    datas.value = datas.text = this.finished(datas.value);
    // The page has computed with what was typed.
    const isNew = datas.value !== told && Number(datas.value) !== Number(told);
    if (isNew) this.changed();
    this.ended(isNew);
  }

  /** The input has ended; the page may have been told of a new value just now. */
  ended(_isTold: boolean): void {
    this.tell('inputtextend');
  }

  /** The value as it stays when the input is left. */
  finished(value: Value): Value {
    return value;
  }

  /** A typed number with its decimals. */
  rounded(value: Value): Value {
    if (isEmpty(value)) return value;
    const { uitype, numbit } = this.datas;
    const number = this.plainNumber(value);
    if (uitype === 'ratebitbox')
      return fixedDecimals(Number(number), Number(numbit) || Bill.dot.ratebit || 2);
    // A number 0 wouldn't be posted from inside a composite field.
    return this.hasPlaces ? this.fixed(number) : String(number);
  }

  /** The value, or the bound that it breaks. Nothing and 0 are no bounds. */
  bounded(value: Value, most = Infinity): Value {
    const { min } = this.datas;
    const isTooLittle = Number(min) && Number(value) < Number(min);
    return isTooLittle ? this.atBound(min, `${t('不可低于下限')}:${min}`) : this.atMost(value, most);
  }

  atMost(value: Value, most = Infinity): Value {
    const { max } = this.datas;
    const number = Number(value);
    const upper = Number(max) && number > Number(max) ? max : most;
    return number > Number(upper) ? this.atBound(upper, `${t('不可高于上限')}:${upper}`) : value;
  }

  atBound(bound: Value, message: string): Value {
    ui.toast(message);
    this.datas.currentValue = bound ?? '';
    return bound;
  }

  tellFailedFormula(): void {
    ui.toast(`${this.label} ${t('公式无法计算')}`);
  }
}

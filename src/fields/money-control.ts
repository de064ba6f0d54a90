/** The money field. */
import { watch } from 'vue';
import { fixedDecimals, withoutNoise, withoutThousands } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { formHeader } from './form';
import { followFormula } from './formulas';
import { isNothing } from './input-control';
import { BOUNCE, MOST, NumberInput, type Value } from './number-input';

/** No amount may be longer, its point included. */
const LONGEST = 18;

/** An amount whose whole part is as long as this keeps all its decimals. */
const UNCUT = 12;

/** Fields and pages where something waits for the end of the input. */
const awaited = ['AdvancesRecMoney1', 'CashBalanceMoney1', 'WipeMoney', 'DirectMoney'];
const awaitingPages = ['MobilePhone/Expenses/Reimbursement/ListAdd.ashx', 'MobilePayBackSureAddSecond.ashx'];

declare global {
  interface PageRoot {
    /** Further fields of that kind, on this page alone. */
    awaitedAmounts?: readonly string[];
  }
}

export class MoneyControl extends NumberInput {
  bounce = BOUNCE;

  created(): void {
    super.created();
    const { datas } = this;
    const isCustom = window.isCustomField(datas.dbname);
    if (!isCustom || !isNothing(datas.defvalue)) datas.numbit = this.typePlaces || Number(datas.numbit) || 2;
    const isFixed = isCustom ? !isNothing(datas.defvalue) && formHeader().moneybit : !this.isLeftAlone;
    const isNumber = !Number.isNaN(Number(datas.value));
    if (isFixed) datas.value = datas.text = isNumber ? this.fixed(datas.value) : '';
    this.dropTinyMinimum();
    if (datas.dbname === 'SurplusMoney') datas.display = 'readonly';
    datas.currentValue = datas.value ?? '';
  }

  follow(): void {
    super.follow();
    const { datas } = this;
    watch(
      () => Number.isNaN(Number(withoutThousands(datas.value ?? ''))),
      (isNoNumber) => isNoNumber && (datas.value = this.fixed(0)),
    );
    followFormula(datas, this, this.isRenewed);
  }

  takeDefaults(): void {
    const { datas } = this;
    if (window.isCustomField(datas.dbname)) this.takeCustomDefault();
    else if (isNothing(datas.value) && !this.isLeftAlone) datas.value = datas.defvalue || 0;
  }

  /** Some amounts are shown as they come. */
  private get isLeftAlone(): boolean {
    return Boolean(window.dealFtData) || this.datas.dbname === 'RemainingBudget';
  }

  protected keepsSeparators(member: keyof Field): boolean {
    return this.isLeftAlone && (member === 'value' || member === 'text');
  }

  /** The decimals that the details of the field's type name. */
  private get typePlaces(): number {
    return Number(parseJson<{ numbit?: number }>(this.datas.typejson)?.numbit) || 0;
  }

  hintNames(): string[] {
    return [this.datas.dbname ?? '', ...this.rowHintNames()];
  }

  // How it is shown

  get plainText(): Value {
    return this.datas.dbname === 'RemainingBudget' ? this.datas.text : this.datas.value;
  }

  /** The currency before an amount that is only shown. */
  get prefix(): string {
    return this.datas.fronttext ?? '';
  }

  get suffix(): string {
    return this.datas.unit || this.datas.remark || '';
  }

  get remark(): string {
    return '';
  }

  // Typing

  validate(): void {
    const { datas } = this;
    if (String(datas.value).length > LONGEST) {
      datas.value = datas.currentValue;
      return;
    }
    if (Bill.isOutOfDot(datas)) datas.value = datas.currentValue;
    this.accept(this.limited(datas.value));
    this.tell('inputtextchange');
  }

  /** What is left of an amount that is too great: the last one, or the most where there was none. */
  private limited(value: Value): Value {
    const { most } = this;
    const { min, currentValue, title = '' } = this.datas;
    const amount = Number(value);
    if (Number(min) && amount < Number(min)) {
      if (this.isPayback) ui.toast(`${title}${t('必须大于0')}！`);
      return value;
    }
    if (!(amount > most)) return value;
    if (this.isPayback && most !== MOST) ui.toast(title + t('不能超过可分配金额'));
    return Number(currentValue) ? currentValue : most;
  }

  /** The amount paid back has messages of its own. */
  private get isPayback(): boolean {
    return this.datas.dbname === 'PayPlanMoney' && this.datas.title === t('回款金额');
  }

  finished(value: Value): Value {
    // Only an amount that is left alone has separators.
    if (withoutThousands(value) !== value) return value;
    // A bound of 0 says that the amount may be negative.
    const { min, max } = this.datas;
    const isSigned = [min, max].some((bound) => bound !== undefined && bound !== null && Number(bound) === 0);
    const amount = this.bounded(isSigned ? value : this.plainNumber(value));
    return this.withPlaces(amount, String(value));
  }

  /** The amount with its decimals, or as many of them as fit behind what was typed. */
  private withPlaces(amount: Value, typed: string): Value {
    const { datas } = this;
    if (isEmpty(datas.numbit)) {
      if (this.typePlaces) return fixedDecimals(Number(amount), this.typePlaces);
      return Bill.isSupportFormatNumber(datas) ? Bill.FormatDecimalStr(datas, amount) : amount;
    }
    if (typed.length >= LONGEST) return amount;
    const whole = typed.split('.')[0]!.length;
    const room = whole === UNCUT ? Infinity : LONGEST - whole - 1;
    return app.NumberToFixed(amount, Math.min(Number(datas.numbit), room));
  }

  bounded(value: Value): Value {
    const { min, title = '' } = this.datas;
    const isTooLittle = Number(min) && Number(value) < Number(min);
    if (isTooLittle && this.isPayback) return this.atBound(min, title + t('必须大于0'));
    return super.bounded(value);
  }

  ended(): void {
    const { datas, place } = this;
    const { dbname = '', callback } = datas;
    const url = currentWindow()?.url ?? '';
    if (dbname.includes('c_zk') || dbname.includes('c_yhmoney')) this.emit('yhdivblur', datas, place.index);
    const isAwaited =
      Array.isArray(callback) ||
      awaited.some((name) => dbname.includes(name)) ||
      window.newApp?.awaitedAmounts?.includes(dbname) ||
      awaitingPages.some((page) => url.includes(page));
    if (isAwaited) this.emit('inputtextend', datas, place.index);
  }

  // The formula

  live(result: number | undefined): void {
    if (result !== undefined && !isSet(this.datas.noNeedEvalFormula)) this.datas.value = this.fixed(result);
  }

  triggered(result: number | undefined): void {
    const { datas } = this;
    if (result === undefined) {
      this.tellFailedFormula();
      // The text would be posted for an empty value.
      datas.value = datas.text = '';
    } else datas.value = withoutNoise(result);
  }
}

/** The number field. */
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { isBlank } from './field-control';
import { formHeader } from './form';
import { followFormula, formulaResult } from './formulas';
import { isNothing } from './input-control';
import { BOUNCE, MOST, NumberInput, type Value } from './number-input';

declare global {
  interface PageRoot {
    /** Formulas leave the numbers as the page has worked them out. */
    formulasRest?: boolean;
  }
  interface FormHooks {
    /** Judges a number before a save, and says itself what is wrong. */
    checkNum?(field: Field): boolean;
  }
}

/** A formula rests while its own field is edited, and for as long after it as the page needs to follow. */
const FORMULA_RESTS = 50;

export class NumberControl extends NumberInput {
  readonlyDisplays = ['readonly', 'disedit', 'locked', 'disabled'];
  bounce = BOUNCE;
  /** The formula rests, so that the user can type over its result. */
  noNeedEvelFormula = false;

  created(): void {
    const { datas } = this;
    const isKept = window.contractmxedit && datas.dbname === 'AssistNum';
    if (!isKept) {
      super.created();
      datas.value = datas.text = this.written();
    }
    this.dropTinyMinimum();
    if (Number.isNaN(Number(datas.value ?? NaN))) datas.value = '';
    datas.currentValue = datas.value ?? '';
    this.noNeedEvelFormula = Boolean(window.newApp?.formulasRest);
    this.computeAtStart();
  }

  takeDefaults(): void {
    const { datas } = this;
    const { value, defvalue } = datas;
    if (window.isCustomField(datas.dbname)) this.takeCustomDefault();
    else if (isNothing(value) && defvalue !== undefined && defvalue !== null) datas.value = defvalue || 0;
  }

  /** The value that the field starts with, with its decimals. */
  private written(): Value {
    const { value, dbname = '' } = this.datas;
    if (window.isCustomField(dbname)) {
      return isEmpty(formHeader().numberbit) || dbname.includes('!Gxbz_') ? value : this.fixed(value);
    }
    if (!this.hasPlaces) return Number(value) || 0;
    return isNothing(value) && !this.isPercentage ? value : this.fixedAtFirst(value);
  }

  /** Private scripts write one underscore before the row, as for other fields, or two. */
  hintNames(): string[] {
    return [...this.rowHintNames(), ...this.rowHintNames(this.place.index, '__')];
  }

  // How it is shown

  /** The result of a formula may have more decimals than are shown of it. */
  get plainText(): Value {
    const { value, text, formula } = this.datas;
    return formula && !isEmpty(value) ? this.fixedAtFirst(value) : value || text;
  }

  get locked(): boolean {
    return this.datas.visiblepredisplay === 'disedit';
  }

  get remark(): string {
    return this.datas.remark ?? '';
  }

  /** Gains and losses of stock differ in colour. */
  get colour(): string | undefined {
    const value = this.datas.title === t('盈亏数量') ? Number(this.datas.value) : 0;
    return value ? `var(--${value > 0 ? 'success' : 'danger'})` : undefined;
  }

  // Typing

  focus(): void {
    const { formula, formulatiggerdbnames } = this.datas;
    if (formula && !formulatiggerdbnames) this.noNeedEvelFormula = true;
    super.focus();
  }

  format(): void {
    super.format();
    if (this.noNeedEvelFormula) setTimeout(() => (this.noNeedEvelFormula = false), FORMULA_RESTS);
  }

  finished(value: Value): Value {
    const { dbname, title, defvalue } = this.datas;
    const startsAgain = dbname === 'Completions' || title === t('退料数量');
    if (startsAgain && !Number(value) && !isNothing(defvalue)) return defvalue;
    const isOpen = isEmpty(value) && dbname?.includes('!Gxbz');
    return this.bounded(isOpen ? this.fixed(0) : this.rounded(value), MOST);
  }

  // Checks

  submitValidate(isShowToast: boolean): boolean {
    if (!window.checkNum || window.checkNum(this.datas)) return super.submitValidate(isShowToast);
    this.msg = this.problem();
    return false;
  }

  get isMissing(): boolean {
    return isBlank(this.datas.text) && isBlank(this.datas.value);
  }

  // The formula

  private computeAtStart(): void {
    const { datas } = this;
    const result = datas.formulatiggerdbnames && datas.formula && formulaResult(datas.formula);
    if (typeof result === 'number') datas.value = this.fixed(result);
  }

  follow(): void {
    super.follow();
    followFormula(this.datas, this, this.isRenewed);
  }

  live(result: number | undefined): void {
    const { datas } = this;
    if (result === undefined || this.noNeedEvelFormula || isSet(datas.noNeedEvalFormula)) return;
    datas.value = datas.text = this.fixed(result);
  }

  triggered(result: number | undefined): void {
    if (result === undefined) this.tellFailedFormula();
    this.datas.value = this.fixed(result);
  }
}

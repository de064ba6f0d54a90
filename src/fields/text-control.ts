/** The general text field: texts, codes and names, contact data, and numbers on forms that type them as text. */
import { fixedDecimals } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { formHeader } from './form';
import { InputControl, isPlainNumber, type Keypad } from './input-control';
import { plainText, type TextKind, textKind, type TextRecord } from './text-kinds';

declare global {
  interface Window {
    /** Called with the field of an invoice's number when its input is left, on claims for expenses. */
    bxCallBack?(field: Field): void;
  }
}

/** What remains of a typed number, by the kind of its value. */
const numbers: Record<string, (typed: string) => string> = {
  int: (typed) => typed.replace(/\D/g, ''),
  number: (typed) => (isPlainNumber(typed) ? typed : ''),
  money(typed) {
    const [whole = '', ...decimals] = typed.replace(/[^\d.]/g, '').split('.');
    return decimals.length ? `${whole}.${decimals.join('').slice(0, Bill.dot.money)}` : whole;
  },
};

/** A pattern of the server that can't be read lets everything through. */
function matches(pattern: string, value: unknown): boolean {
  try {
    return new RegExp(pattern).test(String(value));
  } catch {
    return true;
  }
}

export class TextControl extends InputControl<TextRecord> {
  private get kind(): TextKind {
    return textKind(this.datas);
  }

  created(): void {
    super.created();
    const { datas } = this;
    if (isEmpty(datas.text)) datas.text = datas.defaultVal || datas.value;
    if (datas.edit === false) datas.display = 'readonly';
    const isNothing = isEmpty(datas.value) || datas.value === 0;
    if (datas.dbtype === 'number' && isNothing && !window.isCustomField(datas.dbname)) this.set('0.00');
    if (datas.dbname?.includes('xlh')) this.readSerialNumbers();
    datas.oldValue = datas.value ?? '';
    if (isSet(formHeader().ismes)) datas.text = datas.value;
    if (datas.title?.includes(t('产品属性')) && datas.value === '0') datas.text = '';
  }

  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.datas.value = this.startValue;
  }

  /** Serial numbers may come as a set: in the value, or in the default that an encoded value refers to. */
  private readSerialNumbers(): void {
    const { value, defvalue } = this.datas;
    const text = String(value ?? '');
    const set = text.includes('__json') ? String(defvalue ?? '').replace('__json:', '') : text;
    const numbers = parseJson<{ SerialNumbers?: string }>(set)?.SerialNumbers;
    if (numbers !== undefined) this.set(numbers);
  }

  private set(value: Field['value']): void {
    this.datas.value = this.datas.text = value;
  }

  hintNames(): string[] {
    return [this.datas.dbname ?? '', ...this.rowHintNames()];
  }

  // How it is shown

  get isPlain(): boolean {
    const { display, onlyread, dbtype } = this.datas;
    if (this.kind === plainText) return this.readonly;
    return display === 'readonly' || display === 'disedit' || (dbtype === 'money' && isSet(onlyread));
  }

  get plainText(): Field['value'] {
    const { datas, kind } = this;
    const showsText = kind === plainText ? datas.dbname?.includes('productAttr') : kind.holds === 'text';
    return showsText ? datas.text : datas.value;
  }

  get locked(): boolean {
    return this.kind === plainText && this.datas.visiblepredisplay === 'readonly';
  }

  get keypad(): Keypad {
    return this.kind.keypad ?? 'text';
  }

  get placeholder(): string {
    const { kind, datas } = this;
    const isBare = kind === plainText && ['hidden', 'locked'].includes(datas.display ?? '');
    return isBare ? '' : t(kind.placeholder ?? '请输入');
  }

  get suffix(): string {
    const { unit = '', remark = '' } = this.datas;
    const { kind } = this;
    // The markup of a scan button stands in the unit of fields that offer one.
    if (kind === plainText) return /getInto\w+ScanfPage/.test(unit) ? '' : unit;
    return kind.unit === 'always' || (kind.unit && !this.isPlain) ? unit || remark : '';
  }

  get labelNote(): string {
    const { caption, remBudget = '' } = this.datas;
    return caption === t('报销金额') ? remBudget : '';
  }

  // Typing

  /** Texts are typed into the record's text, everything else into its value. */
  get typedMember(): 'value' | 'text' {
    return this.kind.holds === 'text' ? 'text' : 'value';
  }

  focus(): void {
    if (this.kind.holds === 'number') this.clear();
  }

  validate(): void {
    const { holds } = this.kind;
    if (holds === 'text') this.textValidate();
    else if (holds === 'number') this.numValidate();
    else if (holds === 'phone') this.phoneValite();
  }

  private textValidate(): void {
    const { datas, place } = this;
    const limits = [datas.maxl, datas.max].map(Number).filter((limit) => limit > 0);
    datas.value = String(datas.text).slice(0, Math.min(...limits));
    this.emit('inputtextchange', datas, place.index);
  }

  private numValidate(): void {
    const { datas } = this;
    const { dbtype = '', maxv } = datas;
    const value = numbers[dbtype]!(String(datas.value));
    const isTooMuch = !isEmpty(maxv) && Number(value) > Number(maxv);
    if (isTooMuch) ui.toast(`${t('不可高于上限')}:${maxv}`);
    else datas.oldValue = value;
    this.set(datas.oldValue);
  }

  private phoneValite(): void {
    const { value, dbtype, id } = this.datas;
    const isMobile = dbtype === 'mobile' || id?.includes('mobile');
    this.set(isMobile ? String(value).replace(/\D/g, '').slice(0, 11) : value);
  }

  format(): void {
    const { datas } = this;
    const { holds } = this.kind;
    if (holds === 'text') return this.inputFocusChange();
    if (holds === 'number') {
      this.restore();
      this.set(this.withPlaces(datas.value));
    } else if (!isEmpty(datas.value) && !matches(this.typedPattern(), datas.value)) {
      ui.toast((datas.title || datas.caption || '').replace(/\s/g, '') + t('不符合格式要求'));
    }
    this.set(datas.value);
  }

  private inputFocusChange(): void {
    const { datas, place } = this;
    this.emit('inputfocuschange', datas, place.index, place.rowindex);
    if (window.dealBxBtnData && datas.dbname === 'InvoiceNumber') window.bxCallBack?.(datas);
  }

  private withPlaces(value: Field['value']): Field['value'] {
    const { dbtype, numbit } = this.datas;
    if (isEmpty(value) || dbtype === 'number') return value;
    const number = isPlainNumber(value) ? value : 0;
    return isEmpty(numbit) ? number : fixedDecimals(Number(number), Number(numbit));
  }

  // Checks

  problem(): string {
    const missing = this.readonly ? '' : super.problem();
    if (missing || isEmpty(this.datas.value)) return missing;
    return this.isWellFormed() ? '' : this.formatMessage();
  }

  private isWellFormed(): boolean {
    const { value, dbtype, dbname, id, verifregexp } = this.datas;
    if (dbtype === 'money') return isPlainNumber(value);
    const isMail = dbtype === 'email' || dbname === 'email';
    const own = isMail || dbname === 'fax' ? verifregexp : '';
    return matches(own || (isMail ? window.Reg.email : this.pattern(id, dbname)), value);
  }

  private typedPattern(): string {
    const { id } = this.datas;
    return this.pattern(id) || (id === 'url' ? window.Reg.url : '');
  }

  /** What the value must match, by its kind or by what one of the names says; empty when anything goes. */
  private pattern(...names: (string | undefined)[]): string {
    const { dbtype = '' } = this.datas;
    const isOf = (kind: string) =>
      dbtype === kind || (dbtype !== 'string' && names.some((name) => name?.includes(kind)));
    if (isOf('mobile')) return window.Reg.mobile;
    if (isOf('phone')) return window.Reg.phone;
    return dbtype === 'zip' || dbtype === 'qq' || dbtype === 'email' ? window.Reg[dbtype] : '';
  }
}

/** The general text field: texts, codes and names, contact data, and numbers on forms that type them as text. */
import { fixedDecimals } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { formHeader } from './form';
import { InputControl, isNothing, isPlainNumber, type Keypad, matches } from './input-control';
import type { SideAction } from './text-actions';
import { isShownOnly, plainText, scanOf, textKind, type TextRecord } from './text-kinds';

declare global {
  interface FormHooks {
    /** Called with the field of an invoice's number when its input is left, on claims for expenses. */
    bxCallBack?(field: Field): void;
  }
}

/** What remains of a typed number, by the kind of its value. */
const numbers: Record<string, (typed: string) => string> = {
  // Everything from the first dot goes, then whatever is no digit: "12.50" gives "12", and a minus
  // sign is lost.
  int: (typed) => typed.replace(/\..*|\D/g, ''),
  number: (typed) => (isPlainNumber(typed) ? typed : ''),
  money(typed) {
    // The first dot separates; later ones vanish and their digits join the decimals, so "1.2.3x"
    // gives "1.23". A dot just typed is kept ("12." stays) so that decimals can follow, and ".5"
    // becomes "0.5". Surplus decimals are cut, not rounded.
    const [whole = '', ...decimals] = typed.replace(/[^\d.]/g, '').split('.');
    return decimals.length ? `${whole || 0}.${decimals.join('').slice(0, Bill.dot.money)}` : whole;
  },
};

export class TextControl extends InputControl<TextRecord> {
  created(): void {
    super.created();
    const { datas } = this;
    // Only a strict false closes the field. It is turned into a display value because the later
    // checks look at display, not at edit.
    if (datas.edit === false) datas.display = 'readonly';
    const isOpen = datas.dbtype === 'number' && isNothing(datas.value);
    if (isOpen && !window.isCustomField(datas.dbname)) this.set('0.00');
    if (datas.dbname?.includes('xlh')) this.readSerialNumbers();
    // Comes after the steps that may replace the value, since numValidate() falls back on
    // oldValue.
    datas.oldValue = datas.value ?? '';
    if (isSet(formHeader().ismes)) datas.text = datas.value;
    // Only the text is blanked; the value stays "0".
    if (datas.title?.includes(t('产品属性')) && datas.value === '0') datas.text = '';
  }

  /** Serial numbers may come as a set: in the value, or in the default that an encoded value refers to. */
  private readSerialNumbers(): void {
    const { value, defvalue } = this.datas;
    const text = String(value ?? '');
    // A value with "__json" is just a marker, and the set stands in defvalue behind "__json:". A
    // value that is no such set, like "123,456", yields no SerialNumbers and is left alone.
    const set = text.includes('__json') ? String(defvalue ?? '').replace('__json:', '') : text;
    const numbers = parseJson<{ SerialNumbers?: string }>(set)?.SerialNumbers;
    if (numbers !== undefined) this.set(numbers);
  }

  /** Takes a value that wasn't typed. */
  set(value: Field['value']): void {
    // Both members are set because typedMember picks one of them by kind; setting one alone could
    // leave the input with the old content.
    this.datas.value = this.datas.text = value;
  }

  hintNames(): string[] {
    return [this.datas.dbname ?? '', ...this.rowHintNames()];
  }

  // How it is shown

  get isPlain(): boolean {
    const kind = textKind(this.datas);
    if (kind === plainText) return this.readonly;
    // A kind's own isClosed overrules the display, so serial numbers can still be chosen where
    // typing is barred.
    return (kind.isClosed ?? isShownOnly)(this.datas);
  }

  get plainText(): Field['value'] {
    const { datas } = this;
    const kind = textKind(datas);
    // Plain texts show their value, except product attributes, whose text created() may have
    // blanked. Other text kinds show their text unless they lead on to a document.
    const showsText =
      kind === plainText ? datas.dbname?.includes('productAttr') : kind.holds === 'text' && !kind.leadsOn;
    return showsText ? datas.text : datas.value;
  }

  /** The button beside the input. */
  get button(): SideAction | undefined {
    const kind = textKind(this.datas);
    if (this.isPlain) return undefined;
    return kind === plainText ? scanOf(this.datas) : kind.button;
  }

  /** The text isn't typed; a tap on it opens something. */
  get opens(): boolean {
    return Boolean(textKind(this.datas).opens) && (!this.isPlain || this.leadsOn);
  }

  get leadsOn(): boolean {
    return Boolean(textKind(this.datas).leadsOn);
  }

  open(): unknown {
    return textKind(this.datas).opens?.(this);
  }

  get locked(): boolean {
    return textKind(this.datas) === plainText && this.datas.visiblepredisplay === 'readonly';
  }

  get keypad(): Keypad {
    return textKind(this.datas).keypad ?? 'text';
  }

  get placeholder(): string {
    const { datas } = this;
    const kind = textKind(datas);
    const isBare = kind === plainText && ['hidden', 'locked'].includes(datas.display ?? '');
    return isBare ? '' : t(kind.placeholder ?? '请输入');
  }

  get suffix(): string {
    const { unit = '', remark = '' } = this.datas;
    const kind = textKind(this.datas);
    // The markup of a scan button stands in the unit of fields that offer one.
    if (kind === plainText) return /getInto\w+ScanfPage/.test(unit) ? '' : unit;
    // A unit marked "always" also stands beside a readonly amount; the other sort goes with the
    // input. A kind without a unit shows neither unit nor remark.
    return kind.unit === 'always' || (kind.unit && !this.isPlain) ? unit || remark : '';
  }

  get labelNote(): string {
    const { caption, remBudget = '' } = this.datas;
    return caption === t('报销金额') ? remBudget : '';
  }

  // Typing

  /** Texts are typed into the record's text, everything else into its value. */
  get typedMember(): 'value' | 'text' {
    return textKind(this.datas).holds === 'text' ? 'text' : 'value';
  }

  focus(): void {
    // Typing a number starts from an empty input; restore() in format() brings the former value
    // back if nothing usable was typed.
    if (textKind(this.datas).holds === 'number') this.clear();
  }

  validate(): void {
    // Codes such as e-mail addresses pass unchanged here and are checked when the input is left.
    const { holds } = textKind(this.datas);
    if (holds === 'text') this.textValidate();
    else if (holds === 'number') this.numValidate();
    else if (holds === 'phone') this.phoneValite();
  }

  private textValidate(): void {
    const { datas, place } = this;
    const { follows } = textKind(datas);
    // A missing limit becomes NaN and is dropped here, as is 0. With none left Math.min() gives
    // Infinity and nothing is cut; with max 2 and maxl 3, "abcd" becomes "ab".
    const limits = [datas.maxl, datas.max].map(Number).filter((limit) => limit > 0);
    datas.value = String(datas.text).slice(0, Math.min(...limits));
    // A kind with a follow-up runs it instead of telling the page.
    if (follows) follows(this);
    else this.emit('inputtextchange', datas, place.index);
  }

  private numValidate(): void {
    const { datas } = this;
    const { dbtype = '', maxv } = datas;
    // Each dbtype whose kind holds a number needs an entry in numbers, or this call throws.
    const value = numbers[dbtype]!(String(datas.value));
    const isTooMuch = !isEmpty(maxv) && Number(value) > Number(maxv);
    if (isTooMuch) ui.toast(`${t('不可高于上限')}:${maxv}`);
    else datas.oldValue = value;
    // oldValue is the last accepted input: with maxv 100, typing 150 after 15 puts 15 back. The
    // limit itself is allowed.
    this.set(datas.oldValue);
  }

  private phoneValite(): void {
    const { value, dbtype, id } = this.datas;
    const isMobile = dbtype === 'mobile' || id?.includes('mobile');
    this.set(
      isMobile
        ? String(value)
            .replace(/^\+86|\D/g, '')
            .slice(0, 11)
        : value,
    );
  }

  format(): void {
    const { datas } = this;
    const kind = textKind(datas);
    if (kind === plainText) this.inputFocusChange();
    // Texts stop here, as the set() at the end would overwrite the text with the value.
    if (kind.holds === 'text') return;
    if (kind.holds === 'number') {
      // Has to come before the decimals are added, because withPlaces() hands an empty value
      // straight back.
      this.restore();
      datas.value = this.withPlaces(datas.value);
    } else if (!isEmpty(datas.value) && !matches(this.typedPattern(), datas.value)) {
      this.warnOfFormat();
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
    const number = this.plainNumber(value);
    // Without numbit, or when Number() can't read the value, as with "1,200.50", no decimals are
    // added. With numbit 2, "12" becomes "12.00".
    const isAsItCame = isEmpty(numbit) || Number.isNaN(Number(number));
    return isAsItCame ? number : fixedDecimals(Number(number), Number(numbit));
  }

  // Checks

  problem(): string {
    // A readonly field may be empty, but a value it holds is still checked for its format.
    const missing = this.readonly ? '' : super.problem();
    if (missing || isEmpty(this.datas.value)) return missing;
    return this.isWellFormed() ? '' : this.formatMessage();
  }

  private isWellFormed(): boolean {
    const { value, dbtype, dbname, id, verifregexp } = this.datas;
    if (dbtype === 'money') return isPlainNumber(value);
    const isMail = dbtype === 'email' || dbname === 'email';
    // Mail prefers the record's own expression to the general one. For a fax it is the reverse:
    // verifregexp counts only when neither type nor names give a pattern.
    const pattern = isMail
      ? verifregexp || window.Reg.email
      : this.pattern(id, dbname) || (dbname === 'fax' && verifregexp);
    return matches(pattern || '', value);
  }

  private typedPattern(): string {
    // Only the id is consulted while typing, so a dbname like mobile1 has no effect until the
    // check before a save.
    const { id } = this.datas;
    return this.pattern(id) || (id === 'url' ? window.Reg.url : '');
  }

  /** What the value must match, by its kind or by what one of the names says; empty when anything goes. */
  private pattern(...names: (string | undefined)[]): string {
    const { dbtype = '' } = this.datas;
    const isOf = (kind: string) =>
      dbtype === kind || (dbtype !== 'string' && names.some((name) => name?.includes(kind)));
    // Mobile is asked first, so a name containing both words is held to the mobile pattern.
    if (isOf('mobile')) return window.Reg.mobile;
    if (isOf('phone')) return window.Reg.phone;
    return dbtype === 'zip' || dbtype === 'qq' || dbtype === 'email' ? window.Reg[dbtype] : '';
  }
}

/** What all fields share that are typed into, whatever their input looks like. */
import { isEmpty } from '@/document/values';
import type { Field } from '@/shell/page-document';
import { FieldControl } from './field-control';

/** The keyboard that a phone offers. */
export type Keypad = 'text' | 'decimal' | 'tel' | 'email' | 'url';

/** Input methods also write digits, points and signs as wide as a Chinese character. */
export const withoutWideForms = (text: string) => text.normalize('NFKC').replace(/。/g, '.');

export class InputControl<Record extends Field = Field> extends FieldControl<Record> {
  /**
   * What the input holds while the record doesn't: nothing, after a focus that emptied it, or the beginning of a
   * number. The record keeps a value all the time, so that formulas and totals don't jump when a field is touched.
   */
  draft: string | undefined = undefined;
  /** Where the cursor stood before the last key. */
  cursor: number | null = null;
  /** The text may have several lines. */
  hasLines = false;
  /** What the field held when it was last focused. */
  beforeValue: Field['value'] = '';
  /** Something was typed since a focus emptied the input. */
  wasTyped = false;

  created(): void {
    super.created();
    // Some inputs show the text, and what is shown is what is posted.
    if (isEmpty(this.datas.text)) this.datas.text = this.datas.value;
  }

  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.datas.value = this.startValue;
  }

  /** The member of the record that is typed into. */
  get typedMember(): 'value' | 'text' {
    return 'value';
  }

  /** What the input shows; setting it is typing. */
  get typed(): string {
    return this.draft ?? String(this.datas[this.typedMember] ?? '');
  }

  set typed(text: string) {
    this.wasTyped = true;
    // The draft changes even if the record doesn't, so the input drops what was refused.
    this.draft = text;
    const line = this.hasLines ? text : text.replace(/[\r\n]+/g, ' ');
    this.draft = this.take(this.keypad === 'text' ? line : withoutWideForms(line));
  }

  /** Takes what was typed into the record; returns what the input keeps of it until more is typed. */
  take(text: string): string | undefined {
    this.datas[this.typedMember] = text;
    this.validate();
    return undefined;
  }

  /** Judges what was typed. */
  validate(): void {}

  /** The input is focused. */
  focus(): void {}

  /** The input is left: brings the value into its final form. */
  format(): void {}

  /** Empties the input, so that a number is typed anew instead of changed. */
  clear(): void {
    this.beforeValue = this.datas.value;
    this.wasTyped = false;
    if (!this.readonly && !this.locked) this.draft = '';
  }

  /** A field that was left empty holds again what it did. */
  restore(): void {
    this.draft = undefined;
    if (isEmpty(this.datas.value)) this.datas.value = this.beforeValue;
  }

  /** What can't be typed as a number, such as a negative one, counts as 0; but what the field held before stays. */
  plainNumber(value: Field['value']): Field['value'] {
    return isPlainNumber(value) || value === this.beforeValue ? value : 0;
  }

  /** Warns of a value that is malformed, but may stay until the form is saved. */
  warnOfFormat(): void {
    const { title, caption } = this.datas;
    ui.toast((title || caption || '').replace(/\s/g, '') + this.loadInternationalWord('不符合格式要求'));
  }

  /** Whether the field shows its value without an input. */
  get isPlain(): boolean {
    return this.readonly;
  }

  /** What it shows then. */
  get plainText(): Field['value'] {
    return this.datas[this.typedMember];
  }

  /** What stands before it, such as a currency. */
  get prefix(): string {
    return '';
  }

  get colour(): string | undefined {
    return undefined;
  }

  /** Whether the input can't be typed into. */
  get locked(): boolean {
    return false;
  }

  get keypad(): Keypad {
    return 'text';
  }

  get placeholder(): string {
    return this.datas.display === 'hidden' ? '' : this.loadInternationalWord('请输入');
  }

  get maxlength(): number | undefined {
    return Number(this.datas.maxl) || Number(this.datas.max) || undefined;
  }
}

/** Nothing at all, or the number 0; a server that means zero writes it as text. */
export const isNothing = (value: unknown) => isEmpty(value) || value === 0;

/** Digits, and perhaps a point with more digits; no sign and no exponent. */
export const isPlainNumber = (value: unknown) => /^\d+(?:\.\d*)?$/.test(String(value));

/** A pattern of the server that can't be read lets everything through. */
export function matches(pattern: string, value: unknown): boolean {
  try {
    return new RegExp(pattern).test(String(value));
  } catch {
    return true;
  }
}

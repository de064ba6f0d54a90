/** The small fields of the text family: an e-mail address, several lines of text, and a value that isn't shown. */
import { isEmpty } from '@/document/values';
import { callService } from '@/shell/native';
import { FieldControl, isBlank } from './field-control';
import { InputControl, type Keypad, matches } from './input-control';
import { findLater } from './present-fields';

export class EmailControl extends InputControl {
  created(): void {
    super.created();
    if (this.datas.edit === false) this.datas.display = 'readonly';
  }

  get typedMember(): 'text' {
    return 'text';
  }

  get keypad(): Keypad {
    return 'email';
  }

  get suffix(): string {
    return '';
  }

  format(): void {
    const { datas } = this;
    datas.value = datas.text;
    if (!isEmpty(datas.text) && !matches(window.Reg.email, datas.text)) this.warnOfFormat();
  }

  problem(): string {
    const { value, verifregexp } = this.datas;
    const isMalformed = !isEmpty(value) && !matches(verifregexp ?? '', value);
    return super.problem() || (isMalformed ? this.formatMessage() : '');
  }
}

/** Value and text start together where there is no value. */
function startTogether({ datas, startValue }: FieldControl): void {
  if (isEmpty(datas.value)) datas.value = datas.text = startValue;
}

export class TextareaControl extends InputControl {
  hasLines = true;

  takeDefaults(): void {
    startTogether(this);
  }

  get suffix(): string {
    return '';
  }

  /** The text follows, since it is posted where the value is empty. */
  validate(): void {
    this.datas.text = this.datas.value;
  }

  /** Adds what the user dictates to what is there by then. */
  startVoice(): void {
    const find = findLater(this);
    callService<string>('ServiceManager', 'getSpeechTxt', [], (speech) => find()?.add(speech));
  }

  add(speech: string): void {
    const { datas } = this;
    const text = `${datas.value ?? ''}${speech}`;
    datas.value = text.slice(0, Number(datas.max) > 0 ? Number(datas.max) : undefined);
    this.validate();
    this.noteEntry();
  }

  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

export class HiddenControl extends FieldControl {
  isChecked = false;

  takeDefaults(): void {
    startTogether(this);
  }
}

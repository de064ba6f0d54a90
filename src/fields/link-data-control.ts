/** A link field that leaves it to the page what opens. */
import type { Field } from '@/shell/page-document';
import { FieldControl, isBlank } from './field-control';
import { answerName } from './picker';
import { awaitMessage } from './present-fields';

export class LinkDataControl extends FieldControl {
  /** The value stands where the server gave no text. */
  get shownText(): Field['text'] {
    return this.datas.text || this.datas.value;
  }

  takeDefaults(): void {}

  /** The page that opens gives a value without a text. */
  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }

  /** Called as that of other link fields is. */
  openlink(): void {
    this.openPage();
  }

  openPage(): void {
    const cbName = answerName(this.datas.id);
    awaitMessage(this, cbName, ({ datas }, value: string) => void (datas.value = value));
    this.emit('openpage', this.datas, cbName);
  }
}

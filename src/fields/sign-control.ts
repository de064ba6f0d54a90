import { isEmpty } from '@/document/values';
import { field } from './field';
import { FieldControl } from './field-control';
import SignBoard from './SignBoard.vue';

/** The signature field: its value is the picture of what was drawn. Whoever sees it can sign. */
export class SignControl extends FieldControl {
  /** The layer for signing on the whole screen is open. */
  showFullScreen = false;

  get readonly(): boolean {
    return false;
  }

  get hidden(): boolean {
    return false;
  }

  takeDefaults(): void {
    if (isEmpty(this.datas.value)) this.sign('');
  }

  sign(picture: string): void {
    this.datas.value = this.datas.text = picture;
  }

  /** A signature that came with the field. Other addresses than that of a picture in the text aren't opened. */
  get picture(): string | undefined {
    const { value } = this.datas;
    return typeof value === 'string' && value.startsWith('data:image/') ? value : undefined;
  }

  get isMissing(): boolean {
    return isEmpty(this.datas.value);
  }
}

export default field(SignControl, SignBoard);

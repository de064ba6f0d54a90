/** A formatted text: in an editor, or as it is read. */
import { isSet } from '@/document/values';
import type { InsertRequest } from '@/shell/editor-functions';
import { stored } from '@/shell/native';
import type { Field } from '@/shell/page-document';
import { field } from './field';
import { FieldControl, isBlank } from './field-control';
import RichTextField from './RichTextField.vue';

export interface RichTextRecord extends Field {
  /** What the server gave. */
  val?: string;
  /** Gets the id of the editor. */
  qid?: { id: number };
}

export class RichTextControl extends FieldControl<RichTextRecord> {
  created(): void {
    super.created();
    this.datas.qid = { id: 0 };
  }

  takeDefaults(): void {
    const { datas } = this;
    const given = String((this.hasOwnDefault && this.startValue) || datas.value || '');
    // There, a link with it doesn't open.
    const html = stored('systemos')?.includes('HarmonyOS') ? given.replace("target='_blank'", '') : given;
    datas.val = html;
    this.setVal(html);
  }

  get isEdited(): boolean {
    const { display, edit, visiblepredisplay } = this.datas;
    return isSet(edit) || ![undefined, null, '', 'readonly'].includes(visiblepredisplay || display);
  }

  get shownText(): Field['value'] {
    return this.datas.value || this.datas.defvalue;
  }

  /** What a new editor starts from. The field changes while it is edited, and the editor must not follow. */
  startEditor(): InsertRequest {
    return { type: 'html', html: String(this.datas.value ?? '') };
  }

  /** The text follows, since it is posted where the value is empty. */
  setVal(html: string): void {
    this.datas.value = this.datas.text = html;
  }

  /** The editor also says what it has started from. */
  edit(html: string): void {
    if (html === String(this.datas.value ?? '')) return;
    this.setVal(html);
    this.noteEntry();
  }

  /** Scripts and answers of the server may change the value alone. */
  get isMissing(): boolean {
    return isBlank(this.datas.value);
  }
}

export default field(RichTextControl, RichTextField);

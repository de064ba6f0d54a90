/** A short form with a command of its own: nothing of it is worked out in the client, and it has no detail lists. */
import { markRaw } from 'vue';
import type { FieldKinds } from '@/fields/field-kinds';
import type { PageDocument } from '@/shell/page-document';
import { EditorPage } from './editor-page';
import type { FieldRule } from './form-place';
import { hideSentTitle, takeBill } from './page-start';

/** The fields that such a form shows: those of the editor, without some kinds. */
export function kindsWithout(kinds: FieldKinds, ...left: string[]): FieldKinds {
  const others = { ...kinds };
  for (const kind of left) delete others[kind];
  return others;
}

export class SmallForm extends EditorPage {
  override fieldRules: FieldRule[] = markRaw([]);

  override start(document: PageDocument) {
    hideSentTitle(document.body.bill ?? {});
    this.created();
    window.loadScript?.();
    this.pageReady(document);
    window.LoadZdyInfo?.();
  }

  override pageReady(document: PageDocument) {
    this.qvml = document;
    takeBill(this, document.body.bill ?? {});
  }
}

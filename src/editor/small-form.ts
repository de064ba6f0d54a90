/** A short form with a command of its own: nothing of it is worked out in the client, and it has no detail lists. */
import { markRaw } from 'vue';
import type { PageDocument } from '@/shell/page-document';
import { EditorPage } from './editor-page';
import type { FieldRule } from './form-place';
import { hideSentTitle, takeBill } from './page-start';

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

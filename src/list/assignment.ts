/** The page on which a customer or a project is handed over to one colleague. */
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { PersonForm } from './person-form';
import type { TreeNode } from './tree';

export class Assignment extends PersonForm {
  /** The colleague who gets it. */
  chosen: TreeNode['value'] = '';

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.topbar.topbarTitle = window.document.title = t('客户指派');
  }

  /** A tap on a node opens or closes a department, and chooses anybody else. */
  checkChange(node: TreeNode): void {
    if (node.expandNodes !== undefined) node.expandNodes = !node.expandNodes;
    else this.chosen = node.value;
  }

  protected get persons(): string {
    return String(this.chosen);
  }

  protected override tellOthers(): void {
    app.sendMessage('onRefreshMessage');
  }
}

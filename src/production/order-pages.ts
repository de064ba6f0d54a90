/** Pages on which a production order is looked at: what they take from their document, and where their links lead. */
import { type Tool, toolLabel } from '@/frame/tools';
import { openServerPage } from '@/shell/server-pages';
import { t } from '@/shell/language';
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

export abstract class OrderPage {
  topbar = { topbarTitle: '详情', tools: [] as Tool[] };
  bill: BillRecord = {};

  onPageLoad(): void {
    const document = windowDocument();
    if (document) this.pageReady(document);
  }

  pageReady({ body: { bill = {} } }: PageDocument): void {
    const topbarTitle = bill.ui?.title ?? '';
    this.bill = bill;
    this.topbar = { topbarTitle, tools: this.dealTools(bill.cmdbuttons ?? []) };
    document.title = topbarTitle;
  }

  /** There is nothing to search on these pages. */
  dealTools(buttons: Tool[]): Tool[] {
    return buttons.filter((button) => !toolLabel(button).includes(t('高级检索')) && button.visible !== false);
  }
}

/** Opens what a line or a figure leads to. */
export async function openLink(url: string): Promise<void> {
  if (url) await openServerPage(url, window.getParams(null, 'bill', 'init'));
}

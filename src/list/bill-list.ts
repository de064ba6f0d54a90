/** A list page whose document is a bill: the rows of its list come whole, with the page. */
import type { BillRecord, PageDocument } from '@/shell/page-document';
import { ListPage } from './list-page';

export class BillList extends ListPage {
  bill: BillRecord = {};

  pageReady(document: PageDocument): void {
    this.qvml = document;
    this.bill = document.body.bill ?? {};
    this.topbar.topbarTitle = this.bill.caption || this.bill.ui?.title || '';
    window.document.title = this.topbar.topbarTitle;
    this.loadState = 'there';
    this.getList();
  }

  protected countRows(count: number): void {
    this.page = { pagecount: 1, pageindex: 1, pagesize: count, recordcount: count };
  }

  // There is nothing more to load.
  pullUp(): Promise<void> {
    return this.pullDown();
  }
  pullDown(): Promise<void> {
    this.$refs.scrollArea?.loadEnd();
    return Promise.resolve();
  }
}

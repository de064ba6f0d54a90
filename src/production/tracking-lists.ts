/** The lists of all products of a contract, and of all dispatches of a product. They grow as the user scrolls. */
import { Loading } from '@/own-pages/loading';
import { t } from '@/shell/language';
import { createPgPage, type DispatchCard, type DispatchRecord } from './tracked-dispatches';
import { createProduct, type ProductCard, type ProductRecord } from './tracked-products';
import { type Amount, askTracking, listOf, openedWith } from './tracking';

/** How near the end, in px, more rows are asked for. */
const NEAR = 50;

abstract class TrackingList<Card> {
  topObj = { text: '', isshow: false };
  cards: Card[] = [];
  /** The last page that has come, and how many there are; 0 before any. */
  pageIndex = 0;
  totalPages = 0;
  loading = new Loading();
  protected id: Amount = '';

  protected abstract ask(pageIndex: number): Promise<{ cards: Card[]; TotalPage: number }>;

  protected next(): Promise<void> {
    return this.loading.run(async () => {
      const pageIndex = this.pageIndex + 1;
      const { cards, TotalPage } = await this.ask(pageIndex);
      this.cards.push(...cards);
      this.pageIndex = pageIndex;
      this.totalPages = Number(TotalPage) || pageIndex;
    });
  }

  /** The user has scrolled, so many px before the end. */
  scrolled(distance: number): void {
    if (distance < NEAR && !this.loading.isWaiting && this.pageIndex < this.totalPages) void this.next();
  }
}

const pageSize = 10;

export class ProductTracking extends TrackingList<ProductCard> {
  onPageLoad(): void {
    this.topObj.text = document.title = '合同明细进度追踪';
    this.id = openedWith<{ id: Amount }>()?.id ?? '';
    void this.getProducts();
  }

  getProducts(): Promise<void> {
    return this.next();
  }

  protected async ask(pageIndex: number) {
    const { PgInfo, TotalPage } = await askTracking<{ PgInfo: ProductRecord[]; TotalPage: number }>(
      'GetContractProList',
      { contractid: this.id, pageIndex, pageSize },
    );
    return { cards: createProduct(listOf(PgInfo)), TotalPage };
  }
}

export class DispatchTracking extends TrackingList<DispatchCard> {
  /** Whose dispatches these are. */
  heading = '';

  onPageLoad(): void {
    const { id = '', pname = '' } = openedWith<{ id: Amount; pname: string }>() ?? {};
    this.topObj.text = document.title = t('生产明细');
    this.heading = `${t('生产进度')}——${pname}`;
    this.id = id;
    void this.getPgDetail();
  }

  getPgDetail(): Promise<void> {
    return this.next();
  }

  protected async ask(pageIndex: number) {
    const { PgList, TotalPage } = await askTracking<{ PgList: DispatchRecord[]; TotalPage: number }>(
      'GetWAList',
      { contractlistid: this.id, pageIndex, pageSize },
    );
    return { cards: createPgPage(listOf(PgList)), TotalPage };
  }
}

/** Where the production of a contract, or of an order, is followed: its figures, and its first products. */
import { plainCell } from '@/document/cells';
import { Loading } from '@/own-pages/loading';
import { openServerPage } from '@/shell/server-pages';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { t } from '@/shell/language';
import { colourStatusBar } from '@/shell/native';
import type { Cell } from '@/shell/page-document';
import { createProduct, type ProductCard, type ProductRecord } from './tracked-products';
import { type Amount, askTracking, given, listOf, openedWith, openTracking } from './tracking';

/** Lists the contracts that a search finds. */
export const SEARCH = '/SYSN/view/sales/contract/ContractSimpleList_Mobile.ashx?query=';
const CHOSEN = 'NetAutoCompleteSelected';
/** Who taps on and on searches once. */
const PAUSE = 2000;
const SHOWN = 3;

const captions = { CPSL: '产品数量', SXSL: '合同数量', XCSL: '需产数量' };

type Counts = Record<keyof typeof captions, Amount>;

interface CountsAnswer {
  ContractName: string | null;
  IsShow?: boolean;
  ContractList: Counts;
}

interface ProductsAnswer {
  IsShow?: boolean;
  PgInfo: ProductRecord[];
}

/** The card of a contract that was chosen in the list. */
interface ChosenContract {
  sourceData: { row: Cell[] };
}

export class TrackingHome {
  topObj = { text: '', isshow: false };
  /** What the search box asks for while it is empty. */
  hint = '';
  searchWord = '';
  captions = captions;
  counts: Counts = { CPSL: '0', SXSL: '0', XCSL: '0' };
  hasCounts = false;
  /** What stands in the search box. */
  contractName = '';
  /** Nothing until the server has said which there are. */
  products: ProductCard[] | null = null;
  hasMore = false;
  loading = new Loading();
  private contractid: Amount = '';
  private pressedAt = 0;

  onPageLoad(): void {
    colourStatusBar('#ffffff');
    app.addMessageEvent<ChosenContract>(CHOSEN, (contract) => this.choose(contract));
    ui.CQVMLPage = (control) => void this.search(control);

    const opened = openedWith<{ contractid: Amount; hasmodule: Amount }>();
    this.contractid = opened?.contractid ?? '';
    if (this.contractid !== '') void this.initPage();
    this.nameAll(!opened || Number(opened.hasmodule) === 0);
  }

  /** Some companies speak of orders. */
  private nameAll(isContract: boolean): void {
    const word = (text: string) => t(isContract ? text : text.replace('合同', '订单'));
    this.topObj.text = document.title = word('合同生产进度追踪');
    this.hint = word('请选择合同');
    this.searchWord = t('搜索');
    const { CPSL, SXSL, XCSL } = captions;
    this.captions = { CPSL: word(CPSL), SXSL: word(SXSL), XCSL: word(XCSL) };
  }

  initPage(): Promise<void> {
    return this.loading.run(() => Promise.all([this.getTopNums(), this.getProducts()]));
  }

  /** Asks about the contract. What comes when another one has been chosen is dropped. */
  private async ask<Data extends object>(
    action: string,
    parameters: Record<string, Amount>,
    use: (data: Data) => void,
  ): Promise<void> {
    const { contractid } = this;
    const data = await askTracking<Data>(action, { contractid, ...parameters });
    if (contractid === this.contractid) use(data);
  }

  getTopNums(): Promise<void> {
    if (this.contractid !== '') this.hasCounts = true;
    const before = this.contractName;
    return this.ask<CountsAnswer>('GetContractNumInfo', {}, ({ ContractName, IsShow, ContractList }) => {
      // What the user has typed meanwhile stands.
      if (this.contractName === before) this.contractName = ContractName ?? '';
      this.hasCounts = Boolean(IsShow);
      if (IsShow) this.counts = given(ContractList);
    });
  }

  getProducts(): Promise<void> {
    const firstPage = { pageIndex: 1, pageSize: 10 };
    return this.ask<ProductsAnswer>('GetContractProList', firstPage, ({ IsShow, PgInfo }) => {
      const records = IsShow === false ? [] : listOf(PgInfo);
      // Once shown, the way to all products stays.
      this.hasMore ||= records.length > SHOWN;
      this.products = createProduct(records.slice(0, SHOWN)).map((card) => ({
        ...card,
        caption: t(card.caption),
        figures: card.figures.map((figure) => ({ ...figure, caption: t(figure.caption) })),
      }));
    });
  }

  /** Lists the contracts whose names hold the text, to choose one. */
  async search(control: Element): Promise<void> {
    const isQuick = Date.now() - this.pressedAt < PAUSE;
    this.pressedAt = Date.now();
    if (isQuick) return;
    const page = (control.getAttribute('url') ?? '').replace(/^\//, '');
    const url = applicationRoot() + page + addressValue(this.contractName);
    await openServerPage(url, window.getParams(), `${url}&cbName=${CHOSEN}`);
  }

  private choose({ sourceData: { row } }: ChosenContract): void {
    this.contractid = String(plainCell(row[0]!) ?? '');
    void this.initPage();
  }

  openAll(): void {
    openTracking('pg-list', { id: this.contractid });
  }
}

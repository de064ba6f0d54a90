/**
 * The page for finance reports: the money on accounts and what has moved it, what customers owe and are to be invoiced
 * for, and what was spent.
 */
import { markRaw } from 'vue';
import type { ListCard } from '@/cards/card';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { button, filledLine, hidden, linkByAction, status, title } from '@/cards/card-steps';
import { financeStatus } from '@/cards/status-tags';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, runScript } from '@/frame/reply-steps';
import { loadAnew, refreshFound } from '@/list/list-data';
import { showAskedBy } from '@/list/list-search';
import type { ReportTab } from '@/list/report';
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { PageDocument } from '@/shell/page-document';
import { listName } from '@/shell/routes';
import { currentWindow } from '@/shell/surface';
import AccountCard from './AccountCard.vue';
import { moneyCards, MoneyList } from './money-list';

/** How the cards of a report look. */
interface Look {
  /** How many of the texts without a caption are titles. */
  headerCount: number;
  /** Captions for further ones, by their templates. */
  captionDict: Record<string, string>;
  /** The lines that come last, in their order. */
  sortArray: string[];
}

const ACCOUNTS = 'mobilephonefinancemanagebankadd_list';
const DATE = '日期';

const plain: Look = { headerCount: 2, captionDict: {}, sortArray: [] };

const looks: Record<string, Partial<Look> | undefined> = {
  mobilephonefinancemanagebanklist_list: {
    headerCount: 1,
    captionDict: { '{@bzStr}': '币种', '{@money1}': '账户余额' },
    sortArray: [DATE, '币种', '账户余额'],
  },
  [ACCOUNTS]: { headerCount: 0 },
  mobilephonefinancemanagemoneybacklist_list: { captionDict: { '{@date1}': '应收日期' } },
  mobilephonefinancemanageinvoicebacklist_list: {
    captionDict: { '{@date1}': '计划日期', '{@bzcode} {@money1}': '计划金额', '{@sort1}': '票据类型' },
    sortArray: ['计划日期', '计划金额', '票据类型'],
  },
  mobilephonefinancemanageemploylist_list: {
    captionDict: { '{@date1}': '使用日期' },
    sortArray: ['使用日期', '使用总额'],
  },
};

const lookOf = ({ page }: Placing) => page as FinanceList;

const entry: Step = (placing) => {
  const { item, field, card } = placing;
  const { captionDict, sortArray } = lookOf(placing);
  if (item.text === t('余额')) return true;
  filledLine(placing);
  item.caption ||= t(captionDict[field?.text ?? ''] ?? DATE);
  const order = sortArray.map(t);
  const place = ({ caption = '' }: typeof item) => order.indexOf(caption);
  card.fields.sort((one, other) => place(one) - place(other));
  return true;
};

const tableRules: CardRule[] = [
  [{}, linkByAction],
  [{ caption: '头像' }, hidden],
  [{ when: ({ item }) => item.url && item.text && !item.caption }, button],
  [
    { when: (placing) => !placing.item.caption && placing.card.headers.length < lookOf(placing).headerCount },
    title,
  ],
  [{ caption: '状态' }, status],
  [{}, entry],
];

export class FinanceList extends MoneyList implements Look {
  cardRules = { listview: [[{ caption: '头像' }, hidden], ...moneyCards] as const, source: tableRules };
  keepsFilter = 'spoken' as const;
  repeatsQuery = true;
  testStatus = financeStatus;

  /** The report, by the server's name for it. */
  pageID = '';
  headerCount = plain.headerCount;
  captionDict = plain.captionDict;
  sortArray = plain.sortArray;

  /** What has moved the money of an account: it has short cards, and only a filter to look through them. */
  get isAccount(): boolean {
    return this.pageID === ACCOUNTS;
  }
  get isSearch(): boolean {
    return !this.isAccount;
  }
  get hasSortBar(): boolean {
    return !this.isAccount;
  }

  pageReady(document: PageDocument): void {
    this.pageConfig(document);
    super.pageReady(document);
  }

  pageConfig({ body: { report } }: PageDocument): void {
    this.pageID = listName((report?.id ?? '').toLowerCase());
    Object.assign(this, plain, looks[this.pageID]);
    this.cardView = this.isAccount ? markRaw(AccountCard) : undefined;
  }

  // What is asked for

  getQueryCondition(): Record<string, unknown> {
    return { searchKey: this.searchData.val };
  }

  /** An order and a tab are asked for without the keyword. */
  showQuery(): void {
    showAskedBy(this);
  }

  clearSort(): void {
    super.clearSort();
    for (const option of this.sortData.sorts) option.selVal = '';
  }

  /** Only this request names the order, and those for the rows that follow. */
  sortChange(order = ''): Promise<void> {
    this.sortData.sortVal = order;
    return loadAnew(this, { [this.sortkey]: order });
  }

  /** The tabs are periods of one report: the filter stays in force. */
  listTabChange(_tab: ReportTab | undefined, index: number): Promise<void> {
    this.groupIndex = index;
    return loadAnew(this, {});
  }

  pullUp(): Promise<void> {
    return refreshFound(this);
  }

  /** Whatever is loaded, ticks begin anew. */
  getListData(conditions?: Record<string, unknown>, number?: number): Promise<void> {
    for (const card of this.list) card.checked = false;
    this.selectNum = 0;
    return super.getListData(conditions, number);
  }

  // Taps

  liClick(card: ListCard): unknown {
    return this.isAccount ? this.toPage(card) : super.liClick(card);
  }

  /** What has moved money may have a page of its own, or a function of the private script. */
  async toPage({ sourceData: { url, hasPower } }: ListCard): Promise<void> {
    if (!url || hasPower !== '_url' || isBusy()) return;
    const [, script] = url.split('script:');
    if (script) return runScript(`${script}()`);
    const { qvmodel, qvaction } = currentWindow() ?? {};
    const envelope = window.getParams(null, qvmodel, qvaction);
    await runCommand({ url: `${storedHostUrl()}/${url}`, envelope, button: {} }, [
      nothingCame,
      async ({ answer, command }) => void (await ui.CQVMLPageHandle(answer, command.url, envelope)),
    ]);
  }
}

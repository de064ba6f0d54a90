/**
 * The list of work assignments: how far each of them and its processes are. Codes of assignments and products are
 * scanned into it, and a page that needs an assignment lets one be chosen here.
 */
import { headRules, titled, waitsForApproval, wrappedStatus } from '@/cards/caption-rules';
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import { captioned, hidden, line, photo, plainButtons, textIn, withZero } from '@/cards/card-steps';
import { cardsBy, type MakeCards } from '@/cards/list-script';
import { textOf } from '@/cards/row-cards';
import { lastNamed } from '@/document/form-fields';
import { fixedDecimals } from '@/document/numbers';
import { runCommand } from '@/frame/commands';
import { nothingCame, opensPage, tells } from '@/frame/reply-steps';
import type { ListPage } from '@/list/list-page';
import { pageCommand } from '@/list/page-command';
import { searchByCode } from '@/list/scanned-keyword';
import type { KeywordScan } from '@/list/search-page';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';
import type { ListView } from '@/shell/page-document';
import { receiveScans } from '@/shell/scanner';
import { currentWindow } from '@/shell/surface';

declare global {
  interface ListHooks {
    /** Looks for the code of an assignment or a product. */
    paigongScanSearch?(code: string): void;
  }
}

/**
 * Read anew at each call, since the list page may not exist yet when this module is loaded.
 */
const page = () => window.newApp as ListPage;

const isFirstTab = ({ page }: Placing) => page.groupIndex === 0;

// What stands on a card

const oneLine: Step = ({ item }) => void (item.singleLine = true);
/**
 * Gives the item a type and a colour from the style variables: `coloured('ink')` makes it
 * `textColor` with `var(--ink)`.
 */
const coloured =
  (colour: string, type = 'textColor'): Step =>
  ({ item }) =>
    void Object.assign(item, { type, textColor: `var(--${colour})` });

/**
 * Puts the text of the item among the statuses at the right of the card, and creates that list for
 * the first one. `aside(() => 'failed')` gives the class `list-status-failed`.
 */
const aside =
  (className: (placing: Placing) => string): Step =>
  (placing) => {
    const { card, item } = placing;
    (card.rightStatus ??= []).push({ text: textIn(item), className: `list-status-${className(placing)}` });
    return true;
  };

/**
 * The column holds a fraction: 0.256 is 25.6 percent, brought to as many decimals as the page's
 * `ratebit` says, or to none without it. An empty text counts as 0.
 */
const share: Step = ({ item, page }) => {
  const places = Number(page.qvml?.header.ratebit) || 0;
  item.text = `${fixedDecimals(Number(item.text || 0) * 100, places)}%`;
};

const grouped: Step = ({ item }) =>
  void (item.text = textIn(item).replace(/(\d)(?=(?:\d{3})+(?!\d))/g, '$1,'));

const unit: Step = ({ item, cell }) => void (item.unit = textOf(cell('UnitName')));

/** How far the work is, or who is to approve it. */
const progress: Step = (placing) => {
  const { item, cell } = placing;
  // Outside the first tab the name of the approver takes the place of a percentage.
  if (!isFirstTab(placing)) {
    Object.assign(item, { progressName: t('当前审批人'), progressValue: textOf(cell('spperson')) });
    return;
  }
  // An assignment with processes of its own, marked by `IsHasWFP` 1, is measured by `wgl`, any
  // other by `kuinProgress`. An empty column shows as 0%.
  const [name, column] =
    textOf(cell('IsHasWFP')) === '1' ? ['工序总进度', 'wgl'] : ['入库进度', 'kuinProgress'];
  Object.assign(item, { progressName: t(name!), progressValue: `${textOf(cell(column!)) || 0}%` });
};

/**
 * Reads the processes from the JSON text in `WPName`. Anything but an array gives an empty list,
 * and entries that are null or have no name are left out.
 */
const processes: Step = ({ card, cell }) => {
  const all = parseJson<ListCardProcesses>(textOf(cell('WPName')));
  card.gongxuList = Array.isArray(all) ? all.filter((process) => process?.WPName) : [];
  card.timeStamp = Date.now();
  card.showOrderUrgentLabel = textOf(cell('UrgentType'));
};
/**
 * Derived from the card's own field, so the two can't drift apart.
 */
type ListCardProcesses = NonNullable<Placing['card']['gongxuList']>;

const approverOnly: CardRule = [{ named: '派工状态', when: waitsForApproval }, captioned('创建人')];
/**
 * A text with a closing tag in it is taken for markup.
 */
const markup: CardRule = [{ when: ({ item }) => textIn(item).includes('</') }, oneLine, line];
/**
 * Shared by both kinds of cards. The condition of the first rule also holds for an empty text
 * outside the first tab; the second rule hides the column where a text stands on another tab.
 */
const progressRules: CardRule[] = [
  [{ named: '生产进度', when: (placing) => !placing.item.text || isFirstTab(placing) }, share, oneLine, line],
  [{ named: '生产进度' }, hidden],
];

/**
 * The progress borrows the place of another column: that of 派工数量 on the first tab, that of 创建人 on
 * the tab with `groupIndex` 1. The columns that carry its names themselves are therefore hidden
 * near the end.
 */
const makeCards = cardsBy([
  [{ at: 0 }, processes],
  [{}, withZero],
  approverOnly,
  [{ caption: '头像' }, photo],
  titled('主题', '申请人'),
  [{ caption: ['入库状态', '审批状态'] }, wrappedStatus],
  [{ named: '派工状态' }, aside(({ item, page }) => page.testStatus(textIn(item)))],
  [{ named: '逾期标识', when: ({ item }) => item.text }, aside(() => 'failed')],
  [{ named: '逾期标识' }, hidden],
  [{ named: 'extBtn' }, plainButtons],
  markup,
  ...progressRules,
  [{ named: ['派工编号', '派工产品'] }, coloured('ink-2', 'noCaption'), oneLine, line],
  [{ named: '派工数量', when: isFirstTab }, progress],
  [{ named: '派工数量' }, coloured('brand'), unit, grouped, line],
  [{ named: '创建人', when: ({ page }) => page.groupIndex === 1 }, progress],
  [{ named: '创建人' }, coloured('ink'), line],
  [{ named: ['入库进度', '工序总进度', '当前审批人'] }, hidden],
  [{}, oneLine, line],
]);

/** Where an assignment is chosen, its card is a plain one. */
const makeChoices = cardsBy([
  [{}, withZero],
  approverOnly,
  ...headRules({ titles: ['主题', '申请人'], states: ['状态'] }),
  [{ named: 'extBtn' }, hidden],
  markup,
  ...progressRules,
  [{}, oneLine, line],
]);

// The list

/** How many assignments have which status. The first two are shown at the start. */
function countStatuses(list: ListPage, { headers }: ListView): void {
  const column = lastNamed(headers, 'ScStatus');
  // The counts come as JSON in the default value of the column, either as one object or as an
  // array whose first entry counts; `flat` makes both look alike.
  const [counts] = [parseJson<Record<string, number>[]>(column?.defvalue)].flat();
  if (!column || !counts) return;
  // A count of 99 is shown as it is, 100 becomes 99+.
  const shown = Object.entries(counts).map(([name, count]) => ({
    n: `${name} `,
    v: Number(count) > 99 ? '99+' : count,
  }));
  // The statuses are built once. Later answers only renew the counts, so that what the user has
  // selected since then stays selected.
  if (!list.isFromProductStatus) {
    list.isFromProductStatus = true;
    list.productStatus = shown.map((status, place) => ({ ...status, select: place < 2 }));
  } else {
    // Statuses are matched by their place, not by name, so this relies on the server keeping their
    // order. One for which no count has come keeps its old one.
    list.productStatus.forEach((status, place) => {
      const { v } = shown[place] ?? status;
      status.v = v;
    });
  }
}

/** Set while a code that the camera has read is looked for. */
const JUMPS = 'isNeedDirectJumpDetail';

/** The only assignment that a scanned code has found opens at once. */
function openOnly(list: ListPage): void {
  const [card, ...others] = list.list;
  // Needs exactly one card and the mark of a scan: a list that merely happens to hold a single
  // assignment doesn't open it.
  if (!card || others.length || stored(JUMPS) !== '1') return;
  // The mark is cleared before the page opens, so the next answer with a single card doesn't open
  // it again.
  store(JUMPS, '0');
  const { url } = card.sourceData;
  if (url) void runCommand(pageCommand(list, url), [nothingCame, tells, opensPage]);
}

const isChoice = () => Boolean(currentWindow()?.url?.includes('isProcessChoose=1'));

/**
 * Where an assignment is chosen, only the plain cards are made: no counts, no scanning, and
 * nothing opens by itself. Otherwise an answer without headers or rows ends here before the counts
 * and cards are touched.
 */
export const showAssignments: MakeCards<ListPage> = (answer, list) => {
  if (isChoice()) return makeChoices(answer, list);
  // Relative to a width of 375 px and never below 1: a window of 414 px gives 1.1, one of 320 px
  // stays at 1.
  list.scale = Math.max(1, Number((window.innerWidth / 375).toFixed(2)));
  list.searchData.canScan = list.isFromPaigong = true;
  if (!('headers' in answer) || !answer.rows) return undefined;
  countStatuses(list, answer);
  void makeCards(answer, list);
  // Comes after the cards are made, since it looks at `list.list`.
  return openOnly(list);
};

export function scanAssignment(): void {
  const scan: KeywordScan = {
    isFromPaigong: true,
    tips: t('请扫派工单码/产品码'),
    header: {},
    body: {},
    isFromSearch: false,
  };
  window.LoadBillScanfBox(scan, () => {});
}

export const findAssignment = (code: string): void => searchByCode(page(), code);

/**
 * Codes arrive in two ways: one from the scanner goes through `searchByCode`, one in a message
 * from another page is handed to the list's own search.
 */
export function listenForCodes(): void {
  receiveScans(findAssignment);
  app.addMessageEvent<string>('searchMobileWorkAssignList', (code) => void page().search(code));
}

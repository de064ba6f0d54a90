/** Which page shows a bill document. The server doesn't name the page: titles, identifiers and URLs tell it. */
import { t } from './language';
import { isTerminal } from './native';
import type { Field, PageDocument } from './page-document';
import { always, camera, findRoute, id, type Route, type Rows, url } from './routes';

/**
 * The parts of a document that the tests below read, flattened by billRoute. Missing texts become
 * '' there, so a test can call includes or compare without checking for undefined first.
 */
interface Bill {
  /**
   * True when the bill carries a ui record. The title is taken from that record alone, so a bill
   * without one has the title '' and no title row can pick it.
   */
  hasUi: boolean;
  title: string;
  /**
   * Read from the bill itself, not from its ui record, so it can be filled where the title is
   * empty.
   */
  caption: string;
  /** The layout type. */
  layout: string;
  /**
   * Compared with 'details' alone, in withoutId, where that sends a bill to the detail page even
   * if its caption doesn't say so.
   */
  state: string;
  name: string;
  /**
   * Empty when the bill has none; bills chooses between withId and withoutId by that.
   */
  id: string;
  url: string;
  /** The first fields, which tell a tree. */
  fields: TreeField[];
}

/**
 * Adds the two properties that isTreeOfMany reads; 'radio' in either one marks a tree with a
 * single choice.
 */
type TreeField = Field & { geteuitype?: string; checkmodel?: string };

type Test = (bill: Bill) => boolean;

/** The entry page, which opens the first document, has no record of its window: the phone's language counts there. */
const chinese = (text: string) =>
  text && (window.__currwin ? window.loadChineseWord(text) : window.loadStoregeChineseWords(text));
/**
 * The word is translated when the test runs, not when the tables are built at import, so a row
 * follows the language in force at that moment.
 */
const has = (text: string, word: string) => text.includes(t(word));
/**
 * Both sides are lowered, which matters for translations whose capitals vary; Chinese words
 * compare the same as with has.
 */
const hasAnyCase = (text: string, word: string) => text.toLowerCase().includes(t(word).toLowerCase());

/** The title holds the word, and the document comes from the page. */
const title =
  (word: string, page = ''): Test =>
  (bill) =>
    has(bill.title, word) && bill.url.includes(page);

/**
 * Compares the whole title. In Chinese, "盘点计划" also contains "盘点", and it reaches its own row in
 * withoutId only because the row for "盘点" uses this test instead of title.
 */
const titleIs =
  (word: string): Test =>
  (bill) =>
    bill.title === t(word);

/**
 * One of the words anywhere in the caption is enough.
 */
const caption =
  (...words: string[]): Test =>
  (bill) =>
    words.some((word) => has(bill.caption, word));

/**
 * The caption must equal one of the words in full, so "周计划详情" with anything added to it doesn't
 * count.
 */
const captionIs =
  (...words: string[]): Test =>
  (bill) =>
    words.some((word) => bill.caption === t(word));

const layout =
  (type: string): Test =>
  (bill) =>
    bill.layout === type;

/**
 * A caption that merely contains the word passes, "周计划详情" as well. Rows with a more particular
 * page for such a caption must therefore stand above a row with this test, as the plan rows do in
 * withId.
 */
const isDetail: Test = (bill) => hasAnyCase(bill.caption, '详情');

/** Documents from which something is chosen. */
const isSelection: Test = (bill) =>
  bill.hasUi &&
  (titleIs('所属部门')(bill) ||
    ((hasAnyCase(bill.title, '选择') || bill.title === 'Personnel Selection') &&
      !titleIs('选择审批人')(bill)));

/**
 * Sees no more than the first two fields of the first group. One of them must be a tree and
 * neither may be marked as radio: a 'treeview' followed by a field with checkmodel 'radio' fails,
 * and so does an empty list.
 */
const isTreeOfMany: Test = ({ fields }) =>
  fields.some(({ uitype }) => uitype === 'gatestree' || uitype === 'treeview') &&
  !fields.some(({ geteuitype, checkmodel }) => geteuitype === 'radio' || checkmodel === 'radio');

/**
 * For documents that isSelection has accepted. The address with isSingle=1 is tested before the
 * tree, so a tree opened for a single choice that way still gets the plain selection page.
 */
const selections: Rows<Bill> = [
  [(bill) => chinese(bill.title).includes('地址选择'), 'view/bill-address', 'querystring'],
  [url('fromPage=native&isSingle=1'), 'view/subpage/checkPage', 'querystring'],
  [isTreeOfMany, 'view/subpage/checkTreePage', 'list'],
  [always, 'view/subpage/checkPage', 'querystring'],
];

/**
 * Spread into both plan entries of withId, behind the row for their add layout. It ends in an
 * always row, so nothing may be put after it there.
 */
const planDetails: Rows<Bill> = [
  [
    layout('bill.plan.content'),
    [
      [captionIs('周计划详情', '月计划详情', '年计划详情'), 'schedule/zynDetail'],
      [always, 'schedule/detail'],
    ],
  ],
  [always, 'view/bill-detail'],
];

/**
 * Rows for particular identifiers come first, general ones by caption and layout last; a general
 * row moved up would take bills from the particular ones. Spellings that differ only in the case
 * of a letter are separate entries and must not be merged: of the two for interactionadd, one
 * chooses its page by layout and the other goes straight to 'xml/work'.
 */
const withId: Rows<Bill> = [
  [
    id('mobilephoneofficemanagenoticeadd_bill', 'mobilephoneofficeManagenoticeadd_bill'),
    [
      [captionIs('公告添加', '公告修改'), 'Notice/NoticeAdd'],
      [always, 'Notice/notice_detail'],
    ],
  ],
  [
    id('mobilephoneofficemanageinteractionadd_bill'),
    [
      [layout('bill.interaction.add'), 'xml/work'],
      [layout('bill.interaction.content'), 'xml/work-detail'],
      [always, null],
    ],
  ],
  [id('mobilephoneofficeManageinteractionadd_bill'), 'xml/work'],
  [id('mobilephonesystemManageall_gate_tree_bill'), 'view/subpage/checkTreePage', 'list'],
  [id('mobilephonesystemManagereply_bill', 'mobilephonesystemmanagereply_temp_add_bill'), 'view/bill-reply'],
  [id('mobilephoneofficemanageplanadd_bill'), [[layout('bill.plan.add'), 'schedule/addDay'], ...planDetails]],
  [
    id('mobilephoneofficemanageplanadd_week_month_bill'),
    [[layout('bill.plan.add_week_month'), 'schedule/addWeek'], ...planDetails],
  ],
  [
    id('mobilephonefinanceManageborrowadd_bill', 'mobilephonefinanceManagereimburseadd_bill'),
    [
      [isDetail, 'view/bill-detail'],
      [always, 'view/financeManageborrowadd_bill', 'list'],
    ],
  ],
  [
    id(
      'mobilephonefinancemanageapplyadd_bill',
      'mobilephonefinanceManageemployadd_bill',
      'mobilephonefinancemanageemployadd_bill',
      'mobilephonefinanceManageexpenditureadd_bill',
      'mobilephonefinancemanageapplymxedit_bill',
      'mobilephonefinancemanageemploymxedit_bill',
      'mobilephonefinancemanageexpenditureedit_bill',
    ),
    [
      [(bill) => isDetail(bill) && chinese(bill.caption).includes('详情'), 'view/bill-detail'],
      [always, 'view/bill-finance-apply', 'list'],
    ],
  ],
  [
    id('mobilephonesalesManagerepairDealWith_bill'),
    [
      [isDetail, 'view/bill-detail'],
      [always, 'view/bill-repair-dealwith', 'list'],
    ],
  ],
  [isDetail, 'view/bill-detail'],
  [caption('产品明细'), 'view/bill-detail'],
  [caption('合同共享', '客户共享', '报价共享', '订单共享'), 'view/shareperson'],
  [caption('客户指派', '项目指派'), 'view/shareperson-radio'],
  [layout('bill.plan.add'), 'schedule/addDay'],
  [layout('bill.plan.add_week_month'), 'schedule/addWeek'],
  [always, 'view/bill'],
];

/**
 * For bills with a ui record but no identifier. Several rows need title and address together:
 * "扫码汇报" opens 'view/bill-scanf' or the camera, depending on the server page it came from. This
 * table alone has no always row at its end. Later rows of withoutId test titles, which only such
 * bills have, so they depend on a bill that matches nothing here being passed on.
 */
const withUi: Rows<Bill> = [
  [
    url('/attendancemanage/AddApply.ashx'),
    [
      [title('详情'), 'document/attendance_list_details'],
      [title('申请详情'), 'document/attendance_list_details'],
      [title('审批执行'), 'view/bill'],
      [always, 'view/attendance-bill-add'],
    ],
  ],
  [title('扫码汇报', 'ProcessReportScanfReport_Mobile.ashx'), 'view/bill-scanf'],
  [title('扫码汇报', 'ProcessReportScanfStart_Mobile.ashx'), camera()],
  [title('仓库扫描'), camera()],
  [url('MobileSurplusNumberSearchScanf.ashx'), camera()],
  [title('按单汇报', 'ProcessReportWAReport_Mobile.ashx'), 'view/bill-page-report'],
  [
    (bill) =>
      (has(bill.title, '返还申请') || bill.title === 'Request for return') &&
      bill.url.includes('ReturnCarMobileAdd.ashx'),
    'view/bill-car-back',
  ],
  [title('申诉详情', 'ComplaintDetail.ashx'), 'document/attendance_list_details'],
  [url('caigouQCMobileSingleSummaryAdd.ashx'), 'view/single-quality-bill-add'],
  [
    (bill) =>
      (hasAnyCase(bill.title, '质检结果') || hasAnyCase(bill.title, '明细编辑')) &&
      /caigouQCMobile(SingleResultSave|BatchMxEdit)\.ashx/.test(bill.url),
    'view/quality-bill-result',
  ],
  [url('caigouQCMobileBatchAdd.ashx'), 'view/many-quality-bill-add'],
  [
    (bill) =>
      hasAnyCase(bill.title, '产品质检明细') && bill.url.includes('caigouQCMobileSingleDetailedAdd.ashx'),
    'view/product-quality-bill-edit',
  ],
  [title('文档添加', 'addDocument.ashx'), 'view/document-add-bill'],
  [title('进度详情', 'ProductionOrderProgressDetail.ashx'), 'view/process-progress-details'],
  [title('工序进度查看', 'ProductionOrderProcessList.ashx'), 'view/process-progress-details-look'],
  [
    (bill) =>
      (has(bill.title, '数量明细') || bill.title.includes('quantity detail')) &&
      bill.url.includes('ProcessReportWAReportDetail_Mobile.ashx'),
    'view/bill-mingxi',
  ],
  [title('工资分摊规则', 'ProcessReportWageShareRole_Mobile.ashx'), 'view/bill-fentan-mingxi'],
  [title('汇报明细', 'ProcessReportScanfReportDetail_Mobile.ashx'), 'view/bill-info-mingxi'],
  [title('出库确认'), 'view/bill-kuoutexec'],
  [title('入库确认'), 'view/bill-kuoutexec'],
  [title('洽谈进展明细'), 'view/bill-detail'],
  [title('分期回款添加'), 'view/bill-contract-payback'],
  [
    title('指定用具', 'ProcessReportToolsAppoint.ashx'),
    [
      [url('FromType=2'), 'view/list-utensils-select'],
      [always, 'view/bill-tools-appoint'],
    ],
  ],
];

/**
 * The rows for details stand above those for titles, so a stocktaking bill in the state 'details'
 * gets the detail page, not 'view/bill-check'. Where scanning is involved, a terminal gets a page
 * of its own and other devices the camera.
 */
const withoutId: Rows<Bill> = [
  [(bill) => bill.hasUi, withUi],
  [(bill) => isDetail(bill) || bill.state === 'details', 'view/bill-detail'],
  [title('直接盘点'), 'view/bill-check'],
  [titleIs('盘点'), 'view/bill-check'],
  [title('盘点计划'), 'view/bill-pdplan-add'],
  [title('显示设置'), 'view/bill-warning-setting'],
  [title('质检设置'), 'view/bill-detail'],
  [url('Pages/Material/MobileOrdersAddMergeList.ashx'), 'view/requisitioning-details'],
  [url('view/store/kuout/KuoutAppoint.ashx?'), 'view/list-assign-kuout'],
  [
    // The first page of the client doesn't know the words of its document.
    ({ title }) => has(title, '打包台') || chinese(title).includes('打包台'),
    'view/bill-pack',
  ],
  [
    (bill) => bill.hasUi && bill.url.includes('MaterialUse/MobileMaterialUseEdit.ashx'),
    [
      [isTerminal, 'view/list-loader-report?pageType=PDAScan'],
      [always, camera(4)],
    ],
  ],
  [
    title('物料核验', 'Material/MobileMaterialCheck.ashx'),
    [
      [isTerminal, 'view/bill-material-pda'],
      [always, camera(3)],
    ],
  ],
  [
    (bill) => bill.name.includes('-AppBillScanWindow'),
    [
      [isTerminal, 'view/bill-scan-window?pageType=PDAScan'],
      [always, camera(5)],
    ],
  ],
  [always, 'view/bill'],
];

/**
 * Where the search begins. Selections and the two exact titles are tested before the identifier,
 * so a selection document goes to the selection pages even when it has an id that withId lists.
 */
const bills: Rows<Bill> = [
  [isSelection, selections],
  [titleIs('文档详情'), 'document/document_manager_details'],
  [titleIs('共享'), 'view/subpage/sharedoc'],
  [(bill) => bill.id !== '', withId],
  [always, withoutId],
];

/** The page for a bill; nothing when the document has none to show. */
export function billRoute({ url = '', body: { action, bill } }: PageDocument): Route | undefined {
  // Only the first state of a bill opens a page. Answers with another action, or without a bill,
  // give undefined, which callers must expect.
  if (!bill || action !== 'init') return undefined;
  return findRoute(bills, {
    hasUi: Boolean(bill.ui),
    title: bill.ui?.title ?? '',
    caption: bill.caption ?? '',
    layout: bill.uitype ?? '',
    state: bill.uistate ?? '',
    name: bill.name ?? '',
    id: bill.id ?? '',
    url,
    fields: bill.groups?.[0]?.fields?.slice(0, 2) ?? [],
  });
}

/*
 * Routes hand-made documents through `ui.CQVMLPageHandle` on a fake host and checks which page or
 * camera screen each one leads to. The tables go through `follow`, which reads the web views back
 * from the host's recorded calls and shortens them to a text such as `view/bill list` that a row
 * can state. `fake` is replaced before each test, and `opened` empties its record, so a second
 * look finds newer web views only. The later groups call the router directly, to check the name
 * and extras of the web view, the returned boolean, and how scripts and scanned cards take part.
 */
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { type FakeHost, loadOnFakeHost } from '@/bridge/fake-host';
import type { DocumentBody, PageDocument } from './page-document';
import { openFakePage } from './fake-page';
import type { PageWindow } from './surface';

const json = JSON.stringify;
/**
 * Becomes `info.hosturl`, which `windowKey` cuts from a URL before it makes a name of it. The
 * expected names of web views depend on this value.
 */
const server = 'http://erp.example/sysa';

/**
 * `onTerminal` replaces this host in the middle of a test, so helpers have to read the variable
 * when they run and not keep the object.
 */
let fake: FakeHost;
// Vitest takes a function returned by this hook for a teardown and waits for a returned promise.
// `void` drops the result, so neither can happen. The page is set up once for all tests, which is
// why globals are put back below.
beforeAll(() => void openFakePage());
// These globals outlive a test: `speak` sets `__currwin` and the card test sets `ScanObject`, and
// either would otherwise change how later documents are routed.
beforeEach(() => {
  fake = loadOnFakeHost();
  info.hosturl = server;
  window.languageData = '';
  window.__currwin = undefined;
  window.ScanObject = null;
  // Spying on a method that is already spied on gives the same spy with its old calls. The reset
  // lets `toHaveBeenCalledTimes` count the toasts of one test.
  vi.spyOn(ui, 'toast').mockReset();
});

/** Makes the device a hand-held terminal. */
const onTerminal = () => (fake = loadOnFakeHost({ 'Device.getVendor': 'alps' }));

/**
 * Has to run before the document is routed, because the Chinese words of the route tables are
 * translated when they are compared.
 */
const speak = (languageList: Record<string, string>) => {
  // The word list is JSON text inside JSON text: whoever reads it parses once for the record and
  // again for `languageList`.
  const language = json({ languageType: 'en', languageList: json(languageList) });
  // The function replaces a fixed answer so that the key can decide: `language` gets the record,
  // other keys get null.
  fake.answers['Storage.getItem'] = (key: string) => (key === 'language' ? language : null);
  window.__currwin = {} as PageWindow;
};

/**
 * `listName` keeps what follows "mobilephone", so that word must be in the identifier.
 * `billId('systemManagereply')` gives `sysn_mobilephonesystemManagereply_bill`; the name keeps its
 * capitals, and the rows use several spellings.
 */
const billId = (name: string) => `sysn_mobilephone${name}_bill`;
/**
 * Has capitals in "MobilePhone", unlike `billId`. `listName` splits at the lower-case word, so
 * these rows also show that lists are found whatever the case of their identifier.
 */
const listId = (name: string) => `Sysn_MobilePhone${name}_List`;

/**
 * The parts of an `NWindow` call that the tests look at. They are parsed from the JSON text that
 * went to the host, so `qvml` is a copy of the document as it was at that moment.
 */
interface Opened {
  url: string;
  style: { name: string; zindex: number };
  extras: Record<string, unknown> & { qvml: PageDocument };
}

/** The web views that were created since the last look. */
const opened = (): Opened[] =>
  fake.calls
    .splice(0)
    .map(([, , args]) => JSON.parse(String(args)))
    .filter(([, method]) => method === 'NWindow')
    .map(([, , [, [url, style, , , extras]]]) => ({ url, style, extras }));

/** Routes a document and tells where it led: a page with its extras profile, the camera with its overlay type. */
async function follow(body: DocumentBody, { params, ...more }: Partial<PageDocument> & { params?: object }) {
  // The camera makes no web view, so its start is visible only through this spy. The reset drops
  // the calls of earlier tests.
  const camera = vi.spyOn(window, 'LoadBillScanfBox').mockReset();
  const url = `${server}/${more.url ?? 'page.ashx'}`;
  // `extrasFor` adds a `querystring` only when there are params. Without the default `cbName`, a
  // page with the `querystring` profile would look the same as a plain one.
  const routed = await ui.CQVMLPageHandle({ ...more, header: {}, body }, url, { cbName: 'back', ...params });
  const pages = opened().map(({ url, extras }) => {
    // `../view/bill.html` becomes `view/bill`. A query stays:
    // `../view/bill-scan-window.html?pageType=PDAScan` becomes
    // `view/bill-scan-window?pageType=PDAScan`.
    const page = url.replace('../', '').replace('.html', '');
    // Tested first because the `list` profile carries a `querystring` too; `qvmodel` is what tells
    // the two apart.
    if (extras.qvmodel === 'bill') return `${page} list`;
    return extras.querystring ? `${page} querystring` : page;
  });
  // The overlay type is the third argument. Overlay 4 reads `camera 4`, and a start without an
  // overlay reads `camera plain`.
  const scans = camera.mock.calls.map(([, , overlay]) => `camera ${overlay ?? 'plain'}`);
  // The router must say true for exactly one page or camera start. Nothing opened gives 0 and
  // needs false; two openings give 2 and fail as well. A document whose script runs without a page
  // would also break this, so such answers are tested in their own group.
  expect(routed).toBe(pages.length + scans.length === 1);
  return [...pages, ...scans].join() || 'nothing';
}

describe('bills', () => {
  // What a row may vary. All of it ends up in the bill except `url`, which `followBill` takes out,
  // and `title` and `fields`, which it nests as `ui` and `groups`.
  interface Case {
    /** Without a title the bill has no `ui` record. */
    title?: string;
    caption?: string;
    id?: string;
    uitype?: string;
    uistate?: string;
    name?: string;
    url?: string;
    fields?: object[];
  }

  const followBill = ({ title, url, fields = [], ...bill }: Case) => {
    const groups = [{ fields }];
    // An empty title still makes a `ui` record, and rows depend on the difference:
    // `MobileMaterialUseEdit.ashx` starts camera 4 with an empty title and opens `view/bill` with
    // none. The constant hides the global `ui` inside this function.
    const ui = title === undefined ? undefined : { title };
    return follow({ model: 'bill', action: 'init', bill: { ...bill, ui, groups } }, { url });
  };

  // The place of this field among the others matters: for 选择产品分类 it leads to `checkTreePage` as
  // the second field, but to `checkPage` as the third.
  const tree = { uitype: 'treeview' };
  const gates = { uitype: 'gatestree', checkmodel: 'radio' };

  // Each row runs by itself, so their order here has no effect. Rows that fit more than one test
  // pin the order of the route tables, where the first match decides: 选择人员 with the identifier
  // `officemanageplanadd` opens the picker, although that identifier leads to `schedule/addDay`
  // for `bill.plan.add`.
  const cases: [Case, string][] = [
    // Selections
    [{ title: '收货地址选择' }, 'view/bill-address querystring'],
    [
      { title: '选择人员', url: 'a.ashx?fromPage=native&isSingle=1', fields: [tree] },
      'view/subpage/checkPage querystring',
    ],
    [{ title: '选择产品分类', fields: [{}, tree] }, 'view/subpage/checkTreePage list'],
    [{ title: '选择产品分类', fields: [{}, {}, tree] }, 'view/subpage/checkPage querystring'],
    [{ title: '所属部门', fields: [gates] }, 'view/subpage/checkPage querystring'],
    [{ title: '选择仓库', fields: [tree, { geteuitype: 'radio' }] }, 'view/subpage/checkPage querystring'],
    [{ title: 'Personnel Selection' }, 'view/subpage/checkPage querystring'],
    [{ title: '选择人员', id: billId('officemanageplanadd') }, 'view/subpage/checkPage querystring'],
    [{ title: '选择审批人' }, 'view/bill'],

    // Two titles
    [{ title: '文档详情', id: 'any' }, 'document/document_manager_details'],
    [{ title: '共享' }, 'view/subpage/sharedoc'],

    // Identifiers
    [{ id: billId('officemanagenoticeadd'), caption: '公告添加' }, 'Notice/NoticeAdd'],
    [{ id: billId('officeManagenoticeadd'), caption: '公告修改' }, 'Notice/NoticeAdd'],
    [{ id: billId('officeManagenoticeadd'), caption: '公告' }, 'Notice/notice_detail'],
    [{ id: billId('officemanageinteractionadd'), uitype: 'bill.interaction.add' }, 'xml/work'],
    [{ id: billId('officemanageinteractionadd'), uitype: 'bill.interaction.content' }, 'xml/work-detail'],
    [{ id: billId('officemanageinteractionadd'), uitype: 'bill.other' }, 'nothing'],
    [{ id: billId('officeManageinteractionadd') }, 'xml/work'],
    [{ id: billId('systemManageall_gate_tree') }, 'view/subpage/checkTreePage list'],
    [{ id: billId('systemManagereply') }, 'view/bill-reply'],
    [{ id: billId('systemmanagereply_temp_add') }, 'view/bill-reply'],
    [{ id: billId('officemanageplanadd'), uitype: 'bill.plan.add' }, 'schedule/addDay'],
    [
      { id: billId('officemanageplanadd'), uitype: 'bill.plan.content', caption: '月计划详情' },
      'schedule/zynDetail',
    ],
    [
      { id: billId('officemanageplanadd'), uitype: 'bill.plan.content', caption: '日计划详情' },
      'schedule/detail',
    ],
    [{ id: billId('officemanageplanadd'), uitype: 'bill.plan.add_week_month' }, 'view/bill-detail'],
    [
      { id: billId('officemanageplanadd_week_month'), uitype: 'bill.plan.add_week_month' },
      'schedule/addWeek',
    ],
    [{ id: billId('officemanageplanadd_week_month'), uitype: 'bill.plan.add' }, 'view/bill-detail'],
    [{ id: billId('financeManageborrowadd'), caption: '借款详情' }, 'view/bill-detail'],
    [
      { id: billId('financeManagereimburseadd'), caption: '返还添加' },
      'view/financeManageborrowadd_bill list',
    ],
    [{ id: billId('financemanageapplyadd'), caption: '费用申请详情' }, 'view/bill-detail'],
    [{ id: billId('financemanageexpenditureedit') }, 'view/bill-finance-apply list'],
    [{ id: billId('salesManagerepairDealWith'), caption: '维修单详情' }, 'view/bill-detail'],
    [{ id: billId('salesManagerepairDealWith'), caption: '维修处理' }, 'view/bill-repair-dealwith list'],
    [{ id: billId('salesmanagecustom'), caption: '客户详情' }, 'view/bill-detail'],
    [{ id: 'contract', caption: '合同产品明细' }, 'view/bill-detail'],
    [{ id: 'contract', caption: '合同共享' }, 'view/shareperson'],
    [{ id: 'order', caption: '订单共享' }, 'view/shareperson'],
    [{ id: 'customer', caption: '客户指派' }, 'view/shareperson-radio'],
    [{ id: 'plan', uitype: 'bill.plan.add' }, 'schedule/addDay'],
    [{ id: 'plan', uitype: 'bill.plan.add_week_month' }, 'schedule/addWeek'],
    [{ id: 'contract', title: '仓库扫描' }, 'view/bill'],

    // Titles and pages of bills without an identifier
    [{ title: '考勤申请详情', url: 'x/attendancemanage/AddApply.ashx' }, 'document/attendance_list_details'],
    [{ title: '审批执行', url: 'x/attendancemanage/AddApply.ashx' }, 'view/bill'],
    [{ title: '', url: 'x/attendancemanage/AddApply.ashx' }, 'view/attendance-bill-add'],
    [{ title: '扫码汇报', url: 'ProcessReportScanfReport_Mobile.ashx' }, 'view/bill-scanf'],
    [{ title: '扫码汇报', url: 'ProcessReportScanfStart_Mobile.ashx' }, 'camera plain'],
    [{ title: '仓库扫描' }, 'camera plain'],
    [{ title: '', url: 'MobileSurplusNumberSearchScanf.ashx' }, 'camera plain'],
    [{ title: '按单汇报', url: 'ProcessReportWAReport_Mobile.ashx' }, 'view/bill-page-report'],
    [{ title: '车辆返还申请', url: 'ReturnCarMobileAdd.ashx' }, 'view/bill-car-back'],
    [{ title: 'Request for return', url: 'ReturnCarMobileAdd.ashx' }, 'view/bill-car-back'],
    [{ title: '申诉详情', url: 'ComplaintDetail.ashx' }, 'document/attendance_list_details'],
    [{ title: '', url: 'caigouQCMobileSingleSummaryAdd.ashx' }, 'view/single-quality-bill-add'],
    [{ title: '质检结果', url: 'caigouQCMobileSingleResultSave.ashx' }, 'view/quality-bill-result'],
    [{ title: '明细编辑', url: 'caigouQCMobileBatchMxEdit.ashx' }, 'view/quality-bill-result'],
    [{ title: '', url: 'caigouQCMobileBatchAdd.ashx' }, 'view/many-quality-bill-add'],
    [
      { title: '产品质检明细', url: 'caigouQCMobileSingleDetailedAdd.ashx' },
      'view/product-quality-bill-edit',
    ],
    [{ title: '文档添加', url: 'addDocument.ashx' }, 'view/document-add-bill'],
    [{ title: '进度详情', url: 'ProductionOrderProgressDetail.ashx' }, 'view/process-progress-details'],
    [{ title: '工序进度查看', url: 'ProductionOrderProcessList.ashx' }, 'view/process-progress-details-look'],
    [{ title: '数量明细', url: 'ProcessReportWAReportDetail_Mobile.ashx' }, 'view/bill-mingxi'],
    [{ title: 'The quantity detail', url: 'ProcessReportWAReportDetail_Mobile.ashx' }, 'view/bill-mingxi'],
    [{ title: '工资分摊规则', url: 'ProcessReportWageShareRole_Mobile.ashx' }, 'view/bill-fentan-mingxi'],
    [{ title: '汇报明细', url: 'ProcessReportScanfReportDetail_Mobile.ashx' }, 'view/bill-info-mingxi'],
    [{ title: '出库确认' }, 'view/bill-kuoutexec'],
    [{ title: '入库确认' }, 'view/bill-kuoutexec'],
    [{ title: '洽谈进展明细' }, 'view/bill-detail'],
    [{ title: '分期回款添加' }, 'view/bill-contract-payback'],
    [{ title: '指定用具', url: 'ProcessReportToolsAppoint.ashx?FromType=2' }, 'view/list-utensils-select'],
    [{ title: '指定用具', url: 'ProcessReportToolsAppoint.ashx' }, 'view/bill-tools-appoint'],
    [{ title: '直接盘点', caption: '盘点详情' }, 'view/bill-detail'],
    [{ uistate: 'details' }, 'view/bill-detail'],
    [{ title: '直接盘点添加' }, 'view/bill-check'],
    [{ title: '盘点' }, 'view/bill-check'],
    [{ title: '盘点计划' }, 'view/bill-pdplan-add'],
    [{ title: '库存显示设置' }, 'view/bill-warning-setting'],
    [{ title: '质检设置' }, 'view/bill-detail'],
    [{ url: 'Pages/Material/MobileOrdersAddMergeList.ashx' }, 'view/requisitioning-details'],
    [{ url: 'view/store/kuout/KuoutAppoint.ashx?ord=1' }, 'view/list-assign-kuout'],
    [{ title: '入库打包台' }, 'view/bill-pack'],
    [{ title: '', url: 'MaterialUse/MobileMaterialUseEdit.ashx' }, 'camera 4'],
    [{ url: 'MaterialUse/MobileMaterialUseEdit.ashx' }, 'view/bill'],
    [{ title: '物料核验', url: 'Material/MobileMaterialCheck.ashx' }, 'camera 3'],
    [{ name: 'task-AppBillScanWindow' }, 'camera 5'],
    [{}, 'view/bill'],
  ];

  // `%j` writes the bill as JSON into the name of the test, so a failing row shows its input.
  test.each(cases)('%j', async (bill, page) => {
    expect(await followBill(bill)).toBe(page);
  });

  // The first three bills start cameras 4, 3 and 5 in the table above and open pages here. The
  // last one shows that a terminal doesn't replace every camera start.
  test.each<[Case, string]>([
    [
      { title: '', url: 'MaterialUse/MobileMaterialUseEdit.ashx' },
      'view/list-loader-report?pageType=PDAScan',
    ],
    [{ title: '物料核验', url: 'Material/MobileMaterialCheck.ashx' }, 'view/bill-material-pda'],
    [{ name: 'task-AppBillScanWindow' }, 'view/bill-scan-window?pageType=PDAScan'],
    [{ title: '仓库扫描' }, 'camera plain'],
  ])('on a hand-held terminal: %j', async (bill, page) => {
    // Has to come before `followBill`, since both the routing and the later look at the calls must
    // use the new host.
    onTerminal();
    expect(await followBill(bill)).toBe(page);
  });

  // Titles are compared with the translations below, and case doesn't count: `PLEASE CHOOSE a
  // product` matches `Choose`. Narrower words still win over wider ones, so `Choose approver`
  // opens `view/bill` and not the picker.
  test.each<[Case, string]>([
    [{ title: 'PLEASE CHOOSE a product' }, 'view/subpage/checkPage querystring'],
    [{ title: 'Choose approver' }, 'view/bill'],
    [{ title: 'Choose address' }, 'view/bill-address querystring'],
    [{ id: billId('salesManagerepairDealWith'), caption: 'Repair DETAILS' }, 'view/bill-detail'],
    [{ id: billId('financemanageapplyadd'), caption: 'Expense details' }, 'view/bill-detail'],
    [{ id: billId('financemanageapplyadd'), caption: 'Other details' }, 'view/bill-finance-apply list'],
    [{ title: 'Packing station' }, 'view/bill-pack'],
    [
      { title: 'Application information', url: 'x/attendancemanage/AddApply.ashx' },
      'document/attendance_list_details',
    ],
    // A word without a translation stands for no title.
    [{ title: '' }, 'view/bill'],
  ])('in another language: %j', async (bill, page) => {
    // The keys are words as the route tables have them, the values what a user of this language
    // sees in titles and captions.
    speak({
      选择: 'Choose',
      选择审批人: 'Choose approver',
      地址选择: 'Choose address',
      详情: 'Details',
      申请详情: 'Application information',
      费用申请详情: 'Expense details',
      入库打包台: 'Packing station',
      出库打包台: '',
    });
    expect(await followBill(bill)).toBe(page);
  });
});

describe('other documents', () => {
  interface Case {
    title?: string;
    caption?: string;
    id?: string;
    url?: string;
    /**
     * Belongs to the document, not to the report. With it 我的票夹 opens `view/list-machine-select`,
     * without it `view/list-ticket-folder`.
     */
    ismulti?: boolean;
  }

  // Near misses show how exact a test is: 库存预警 has a page of its own, while 库存预警列表 falls through
  // to the general `view/list`, as does a report with no facts at all.
  test.each<[Case, string]>([
    [{ title: '文档列表' }, 'document/document_manager'],
    [{ title: '文档审批' }, 'document/document_manager'],
    [{ title: '待处理申诉' }, 'view/attendance-list'],
    [{ url: 'ApplyManagement.ashx' }, 'view/attendance-list'],
    [{ caption: '产品明细' }, 'view/listdetail'],
    [{ title: '库存预警' }, 'view/list-warning'],
    [{ title: '库存预警列表' }, 'view/list list'],
    [{ title: '行动轨迹列表' }, 'view/list-track'],
    [{ title: '待打包明细' }, 'view/list-pack-chooseProduct'],
    [{ title: '选用车辆' }, 'view/list-car-manager'],
    [{ title: '首页', url: 'ConstructionMobileTaskList.ashx' }, 'view/list-labor'],
    [{ title: '首页' }, 'view/list list'],
    [{ url: 'Pages/WareHouse/MobileWareHousePositionChoose.ashx' }, 'view/checkLocationPage'],
    [{ url: 'view/Expenses/Reimbursement/InvoiceSelect.ashx' }, 'view/list-invoice-select list'],
    [{ id: listId('OfficeManageNoticeList') }, 'Notice/Notice'],
    [{ id: listId('officemanageinteractionlist') }, 'xml/index2'],
    [{ id: listId('officemanagebusinesscardlist') }, 'businesscard/index'],
    [{ id: listId('financemanagebanklist') }, 'view/list-finance'],
    [{ id: listId('financemanageapplymxlist_show') }, 'view/listdetail'],
    [{ id: listId('financemanageborrowlist') }, 'view/financial-expenses-list list'],
    [{ id: listId('financemanageapplymxlist') }, 'view/listedit-finance-apply list'],
    [{ id: listId('salesmanagerepairdealprolist') }, 'view/listedit-repair-dealwith list'],
    [{ id: listId('salesmanagecontractcontractlist') }, 'view/productlist-edit'],
    [{ ismulti: true, title: '我的票夹' }, 'view/list-machine-select list'],
    [{ url: 'Payback/PaybackSure/MobilePayBackSureAcceptanceList.ashx' }, 'view/list-pay-select list'],
    [{ title: '我的票夹' }, 'view/list-ticket-folder list'],
    [{ id: 'sales' }, 'view/list list'],
    [{}, 'view/list list'],
  ])('list %j', async ({ url, ismulti, ...report }, page) => {
    // `url` and `ismulti` are separated because the router finds them on the document; what
    // remains describes the report.
    expect(await follow({ model: 'report', action: 'init', report }, { url, ismulti })).toBe(page);
  });

  // The third entry adds to the params. The router hands `params.dbname` to the route table, and
  // `area` turns the page for the same tree from `checkTreePage` into `checkPage`. A `report`
  // model without its `report` record is turned away before any route is looked up.
  test.each<[DocumentBody, string, object?]>([
    [{ model: 'chome' }, 'view/manager-center'],
    [{ model: 'home' }, 'schedule/schedule-management'],
    [{ model: 'report', action: 'chart.pie', report: {} }, 'view/sta-pies'],
    [{ model: 'report', action: 'chart.list', report: {} }, 'view/sta-modList'],
    [{ model: 'report', action: 'chart.hopper', report: {} }, 'view/sta-modVer'],
    [{ model: 'report', action: 'chart.bar', report: {} }, 'view/sta-modHorList'],
    [{ model: 'report', action: 'chart.barlist', report: {} }, 'view/sta-modHorList'],
    [{ model: 'report', action: 'chart.other', report: {} }, 'nothing'],
    [{ model: 'report', action: 'init' }, 'nothing'],
    [{ model: 'bill', action: 'init' }, 'nothing'],
    [{ model: 'bill', action: 'save', bill: {} }, 'nothing'],
    [{ model: 'source', source: { type: 'trees' } }, 'view/subpage/checkTreePage list'],
    [{ model: 'source', source: { type: 'trees', uitype: 'radio' } }, 'view/subpage/checkPage list'],
    [{ model: 'source', source: { type: 'trees' } }, 'view/subpage/checkPage list', { dbname: 'area' }],
    [{ model: 'source', source: { type: 'table' } }, 'nothing'],
    [{ model: 'message' }, 'nothing'],
  ])('%j leads to %s', async (body, page, params) => {
    expect(await follow(body, { params })).toBe(page);
  });

  test('sort fields travel as text where the page needs their order, and only there', async () => {
    // Whole-number keys are listed in ascending order however they are written, so the text is
    // `{"1":"date","2":"name"}` here and in the router.
    const orderfields = { 2: 'name', 1: 'date' };
    // Builds a new report for each title, because the router replaces `orderfields` in the report
    // that it gets. The shared `orderfields` object itself stays as it is.
    const routed = async (title: string) => {
      const body = { model: 'report', action: 'init', report: { title, orderfields } };
      await ui.CQVMLPageHandle({ header: {}, body }, server);
      // `opened` has emptied the record after the previous title, so the first entry is the page
      // of this call.
      return opened()[0]!.extras.qvml.body.report!.orderfields;
    };
    expect(await routed('客户列表')).toBe(json(orderfields));
    expect(await routed('车辆管理')).toBe(json(orderfields));
    expect(await routed('库存预警')).toEqual(orderfields);
  });
});

describe('the new web view', () => {
  const body = { model: 'bill', action: 'init', bill: {} };
  // Without the host, slashes, dots and query this is `SYSNviewsalespricePriceMobileListashx`. Its
  // last 20 characters, `ePriceMobileListashx`, make the name that is expected below.
  const url = `${server}/../SYSN/view/sales/price/PriceMobileList.ashx?ord=12`;

  test('gets the document, its URL and the extras of its profile', async () => {
    // The document arrives with the URL `old`, which `newurl` must replace. The params are given
    // although the page has the `plain` profile, to show that no `querystring` comes of them.
    await ui.CQVMLPageHandle({ header: {}, body, url: 'old' }, url, { cbName: 'x' });
    // These extras are the same for each profile.
    const rest = { isback: 1, lmsrlTop: false, lMenuData: null };
    expect(opened()).toEqual([
      {
        url: '../view/bill.html',
        style: { name: 'h_ePriceMobileListashx', zindex: 1 },
        extras: { qvml: { header: {}, body, url }, url, qvmodel: 'home', qvaction: '', ...rest },
      },
    ]);
    // A source of trees has the `list` profile, so this time the same params do arrive as
    // `querystring`, and `qvmodel` and `qvaction` change with them.
    const tree = { model: 'source', source: { type: 'trees' } };
    await ui.CQVMLPageHandle({ header: {}, body: tree }, url, { cbName: 'x' });
    const list = { querystring: { cbName: 'x' }, qvmodel: 'bill', qvaction: 'init', ...rest };
    expect(opened()[0]!.extras).toEqual({ qvml: { header: {}, body: tree, url }, url, ...list });
  });

  // The message id is added after the cut to 20 characters, so the first name is longer; null adds
  // nothing. A foreign host isn't removed, and `mple` in the third name is the end of it. A
  // `pagesign` is used as it stands, with its slash and dot and without the message id.
  test.each<[string, string, (string | number | null)?, string?]>([
    ['h_ePriceMobileListashx7', url, 7],
    ['h_listasp', `${server}/list.asp`, null],
    ['h_mplesysnviewListashx', 'http://other.example/sysn/view/List.ashx'],
    ['h_the.server/chose', url, 7, 'the.server/chose'],
  ])('is named %s', async (name, url, messageId, pagesign) => {
    // Fills the seven places between the URL and the message id, which is the tenth argument.
    const none = undefined;
    const answer = { header: { pagesign }, body };
    await ui.CQVMLPageHandle(answer, url, none, none, none, none, none, none, none, messageId);
    expect(opened()[0]!.style.name).toBe(name);
  });

  test('is found from any folder', async () => {
    // `data-root` is the way from the current page back to the root folder. It takes the place of
    // the `../` that the other tests expect.
    document.documentElement.dataset.root = '../../';
    await ui.CQVMLPageHandle({ header: {}, body }, url);
    // `beforeEach` doesn't put this attribute back. It is removed before the check, so that a
    // failure here can't upset later tests.
    delete document.documentElement.dataset.root;
    expect(opened()[0]!.url).toBe('../../view/bill.html');
  });
});

/** An answer with a callback script. */
const scripted = (scripttext: string, body: DocumentBody) => ({
  header: {},
  body: { ...body, callback: { scripttext } },
});

describe('answers', () => {
  const page = { header: {}, body: { model: 'home' } };
  const list = { model: 'report', action: 'init', report: {} };

  // An object with a toast script at its top runs the script and opens nothing. As text the same
  // answer has no `scripttext` property to find, so it is parsed and opens its page. A callback
  // script runs for models outside `silentModels`: a message then counts as handled without a
  // page, while a bill's script is left alone and, with no `bill` record either, the result is
  // false.
  test.each<[string, unknown, { routed: boolean; pages?: number; toasts?: number }]>([
    ['a notice only speaks', { ...page, scripttext: 'ui.toast("x")' }, { routed: true, toasts: 1 }],
    [
      'the same as text is a document',
      json({ ...page, scripttext: 'ui.toast("x")' }),
      { routed: true, pages: 1 },
    ],
    [
      'a choice as text, with null for what it lacks',
      json({
        header: {},
        body: {
          model: 'bill',
          action: 'init',
          bill: { ui: { title: '选择' }, groups: [{ fields: [null] }] },
        },
      }),
      { routed: true, pages: 1 },
    ],
    ['a document in a wrapper', { header: {}, data: page }, { routed: true, pages: 1 }],
    ['no document', { header: {} }, { routed: false }],
    ['nothing', undefined, { routed: false }],
    ['unreadable text', '<html>', { routed: false }],
    ['a message with a script', scripted('ui.toast("x")', { model: 'message' }), { routed: true, toasts: 1 }],
    ['a list with a script', scripted('ui.toast("x")', list), { routed: true, pages: 1, toasts: 1 }],
    ['a bill leaves its script alone', scripted('ui.toast("x")', { model: 'bill' }), { routed: false }],
  ])('%s', async (_, answer, { routed, pages = 0, toasts = 0 }) => {
    // Without a page the result depends on the script: true when one ran, false when there was
    // neither.
    expect(await ui.CQVMLPageHandle(answer, server)).toBe(routed);
    expect(opened()).toHaveLength(pages);
    expect(ui.toast).toHaveBeenCalledTimes(toasts);
  });

  test('a script that can not be read keeps no list from opening', async () => {
    // Keeps the expected error out of the test output and lets the last line count it.
    const report = vi.spyOn(console, 'error').mockReturnValue();
    // The string in the script is never closed, so reading it throws. `run` catches that and
    // reports it, and the routing goes on to the list; the result is true because of the page.
    expect(await ui.CQVMLPageHandle(scripted('ui.toast("x', list), server)).toBe(true);
    expect(opened()).toHaveLength(1);
    expect(report).toHaveBeenCalledOnce();
  });
});

// The router waits for `ui.onCQVMLPageHandle` before it opens the page. Values filled in later
// would miss the copy of the document that goes to the web view, which is the one checked here.
test('a scanned card fills the form before it opens', async () => {
  const group = { id: 'custom_Info', fields: [{ id: 'name' }, { id: 'pym' }] };
  const body = { model: 'bill', action: 'init', bill: { groups: [group] } };
  window.ScanObject = { type: 1, result: { organization: ['远达贸易'] } };
  await ui.CQVMLPageHandle({ header: {}, body }, server);
  const [name, pym] = opened()[0]!.extras.qvml.body.bill!.groups![0]!.fields;
  // The first field gets the organization as scanned, the second its pinyin in one word without
  // tones.
  expect([name!.value, pym!.value]).toEqual(['远达贸易', 'yuandamaoyi']);
});

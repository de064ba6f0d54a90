/*
 * Crawls the server's pages from the home as the client would, and checks that each document leads
 * to a page of the client. One walk posts to a url, picks the route for the answer, collects the
 * links in it and queues them. The whole walk is made in Chinese and again in English, and both
 * have to give the same routes. A server that is started once serves both walks.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { billRoute } from '../src/shell/bill-routes.ts';
import { openFakePage } from '../src/shell/fake-page.ts';
import type { PageDocument } from '../src/shell/page-document.ts';
import { otherRoute } from '../src/shell/report-routes.ts';
import { TestClient } from './test-client.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

/** The server pages that a document names, as the client finds them from there. */
function links(document: PageDocument): string[] {
  // Relative links are resolved by window.getvirurl, which needs the page with this document's url
  // to be set up first.
  openFakePage({ qvml: document, url: document.url }, { hosturl: `${client.root}sysa` });
  const found: string[] = [];
  // Used only to visit every nested property; the text it makes is dropped. The callback has to
  // return each value, or the walk wouldn't go deeper.
  JSON.stringify(document.body, (name, value: unknown) => {
    // The home also opens pages of the client itself.
    const page = document.body.chome ? /^(?!script:|view\/)/ : /\.(?:ashx|asp\b)(?!.*delete)/;
    if (!name.endsWith('url') || typeof value !== 'string' || !page.test(value)) return value;
    const url = value.replace('{@page}', 'CaiGouDetails').replace(/\{@(?:ord|id)\}/i, '1');
    // Links of the home start at the root of the server, others at the page they are on.
    found.push(document.body.chome ? client.root + url : window.getvirurl(url));
    return value;
  });
  return found;
}

/** Follows every link from the home, and tells which page of the client shows each document. */
async function explore(english: boolean): Promise<Record<string, unknown>> {
  const language = JSON.stringify(await client.service(`language?type=${english ? 'en' : 'cn'}`));
  const pages: Record<string, unknown> = {};
  const seen = new Set([`${client.root}sysn/view/mobilephone/home.ashx`]);
  const entries = new Set(seen);
  // A set also yields what is added during the loop, so this goes on until no new link turns up.
  // Since it holds each url once, pages that link to each other don't make it endless.
  for (const url of seen) {
    const document: PageDocument = { ...(await client.post(url, { english })), url };
    const { model = '', action = '', chome } = document.body ?? {};
    // Panels, messages and the answers of services belong to the page that asks for them.
    if (!['bill', 'report', 'source', 'chome'].includes(model) && !entries.has(url)) continue;
    openFakePage({}, { language });
    // The folder and all from the extension on are cut off, so '/InPackManage/PackList.ashx'
    // becomes 'PackList'. Pages of the same name in different folders share a key, and the last
    // one visited stays.
    const name = url.replace(/^.*\/|\.asp.*$|\.ashx.*$/g, '');
    pages[name] = (model === 'bill' ? billRoute(document) : otherRoute(document))?.opens;
    // The url is the message, since a bare undefined wouldn't tell which link failed.
    expect(pages[name], url).toBeDefined();
    // The tabs of a statistic hold its figures.
    if (action.startsWith('chart')) continue;
    for (const link of links(document)) {
      seen.add(link);
      // What the home links to directly must have a route even if its model is not one of those
      // listed above.
      if (chome) entries.add(link);
    }
  }
  return pages;
}

test('all that the home leads to opens in its page, in English too', async () => {
  const pages = await explore(false);
  // Equality covers the keys as well, so a page that is reached in one language only fails too.
  expect(await explore(true)).toEqual(pages);
  // Some of each kind; new pages needn't be named.
  expect(pages).toMatchObject({
    home: 'view/manager-center',
    CustomerAdd: 'view/bill',
    caigoubill: 'view/bill',
    MobileGoodsAdd: 'view/bill',
    Yugoulist: 'view/list',
    YugouContent: 'view/bill-detail',
    MobileGoodsList: 'view/list',
    MobileGoodsContent: 'view/bill-detail',
    MobilePreOrderAdd: 'view/bill',
    MobileSupplierAdd: 'view/bill',
    MobileSupplierEdit: 'view/bill',
    CaiGouDetails: 'view/bill-detail',
    CaiGouList: 'view/list',
    list: 'view/list',
    billlist: 'view/list',
    KuMoveList: 'view/list',
    KuMove: 'view/bill',
    KuMoveAccurateAdd: 'view/bill',
    KuMoveSummaryAdd: 'view/bill',
    KuMoveApplyAdd: 'view/bill',
    KuMoveProducts: 'view/list',
    StockWarningList: 'view/list-warning',
    replylist: 'view/listdetail',
    MobileKuinApply: 'view/bill',
    PackWork_Mobile: 'view/bill-pack',
    Bills: 'view/subpage/checkPage',
    DirectKuin: 'view/bill',
    MobileKuinList: 'view/list',
    MobileKuout: 'view/bill',
    DirectKuout: 'view/bill',
    StocktakingAdd: 'view/bill-check',
    StocktakingList: 'view/list',
    Stocktaking: 'view/bill',
    StocktakingPlanAdd: 'view/bill-pdplan-add',
    SupplierContent: 'view/bill-detail',
    ProjectsEngineeringList: 'view/list',
    ProjectDetails: 'view/bill-detail',
    reply: 'view/bill-reply',
    replytemplate: 'view/bill-reply',
    supplierlist: 'view/list',
    CustomerList: 'view/list',
    CustomerTalks: 'view/list',
    Price: 'view/bill',
    WarehouseList: 'view/list',
    caigouQCMobileSingleSummaryAdd: 'view/single-quality-bill-add',
    caigouQCMobileSingleChoice: 'view/list',
    caigouQCMobileBatchAdd: 'view/many-quality-bill-add',
    CaigouQCMobileList: 'view/list',
    CaigouQCMobileContent: 'view/bill-detail',
    CaigouQCMobileTaskList: 'view/list',
    CaigouQCMobileTaskProductList: 'view/list',
    MobileQCTaskList: 'view/list',
    MobileQCList: 'view/list',
    MobileOneSelfQualityTestingTaskList: 'view/list',
    MobileQualityWorkOrderList: 'view/list',
    PackList: 'view/list',
    addressbook: 'businesscard/index',
    StoreListSet: 'view/bill-warning-setting',
    StaffTree: 'view/subpage/checkPage',
    StaffChoice: 'view/subpage/checkTreePage',
    WarehouseTree: 'view/subpage/checkPage',
  });
});

/** How the list page starts: the order in which it, its private script and its document come together. */
import type { Component } from 'vue';
import { listHooks } from '@/cards/list-script';
import { textAfter } from '@/frame/picker-answer';
import { clone } from '@/shell/clone';
import { pageLanguage, t } from '@/shell/language';
import { store } from '@/shell/native';
import { mountPage } from '@/shell/page';
import type { PageDocument } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import { keepsPlace } from '@/shell/tidy-document';
import { takeExpenseTools } from './expense-bar';
import { load } from './list-data';
import type { ListPage } from './list-page';
import { type Report, reportTabs, takeConditions } from './report';

declare module '@/shell/surface' {
  interface WindowExtras {
    /** The search bar can scan. */
    hasScanf?: boolean;
  }
}

/** What the page that opened the list adds to the document. */
interface ListDocument extends PageDocument {
  upPageParams?: Record<string, unknown>;
  NotExis?: string;
}

const holdsAny = (url: string, parts: string[]) => parts.some((part) => url.includes(part));

/** Pages on which products are chosen, and those of them that have no categories. */
const productChoices = [
  'product/billlist.asp?',
  'pandian/InventoryChooseProductList.ashx',
  'kupd/InventoryProductChoose.ashx?',
];
const plainChoices = ['Material/MobileSurplusNumber.ashx?', 'Material/MobileWasteAdd.ashx?'];

/** Starts the page, once the shell has loaded its private script. */
export function startPage(state: ListPage, view: Component, components: Record<string, Component>): void {
  window.__currwin = currentWindow();
  const document = windowDocument() as ListDocument | undefined;
  if (!document) return;
  const { url = '', upPageParams, NotExis } = document;
  const page = mountPage(state, view, components);
  page.cfmBtnEventText = t('确定');
  takeMode(page, currentWindow()?.url ?? '');
  page.listen();
  page.groupIndex = Number(textAfter(url, '&tab')) || 0;
  page.isAddProduct = holdsAny(url, [...productChoices, ...plainChoices]);
  if (upPageParams) page.upPageParams = upPageParams;
  if (NotExis) page.NotExis = NotExis;
  if (pageLanguage() === 'en') {
    page.languageType = 'en';
    page.classEn = 'fitem-caption-en';
  }
  listHooks().dealButtons?.(document);
  page.pageReady(document);
  listHooks().loadPda?.();
  page.isAddScan = Boolean(listHooks().AddScanfItem);
}

/** What the list is there for, which its address tells. The last rule that applies counts. */
function takeMode(page: ListPage, url: string): void {
  const isPrice = url.includes('fromprice');
  if (url.includes('onlytype') && (isPrice || url.includes('fromcontract'))) {
    page.send2server = isPrice ? 'price' : 'contract';
    page.fromId = textAfter(url, isPrice ? 'fromprice' : 'fromcontract');
    page.model = 'callback';
    page.cbName = 'send2server_event';
  }
  if (url.includes('cbName')) {
    page.model = 'callback';
    page.cbName = textAfter(url, 'cbName');
  }
  if (url.includes('selectProCb')) {
    page.model = 'selectProCb';
    page.selectProCb = textAfter(url, 'selectProCb');
  }
  if (url.includes('selectBjCb')) {
    page.model = 'selectBjCb';
    page.cbName = textAfter(url, 'selectBjCb');
  }
}

const managementLists = [
  'sysamobilephonesalesManageproductbilllist_list',
  'test1sysamobilephonesalesmanageproductBillList_list',
];

/** Shows a report: the page's own, or that of a tab. */
export function showReport(page: ListPage, document: PageDocument): void {
  const report = (document.body.report ?? {}) as Report;
  const { url = '' } = document;
  report.id ??= '';
  page.qvml = document;
  page.report = report;
  page.isProductManage = holdsAny(report.id, managementLists);
  store('isNeedDirectJumpDetail', '0');
  if (holdsAny(url, plainChoices)) page.isNeedShowLeftBar = false;
  else if (page.isAddProduct || page.isProductManage) void page.getProductCategory();

  page.pageType = report.listview ? 'listview' : 'source';
  page.groups = reportTabs(report);
  const tab = page.groups[page.groupIndex];
  if (tab && keepsPlace(tab))
    page.groupIndex = Math.max(
      0,
      page.groups.findIndex((other) => !keepsPlace(other)),
    );
  const title = report.caption || report.title || '';
  page.isLabor = url.includes('ConstructionStatus') && title.includes(t('施工任务'));
  // The tools also say whether there is a filter.
  const tools = toolsOf(page, report);
  page.topbar = { topbarTitle: title, tools: page.isLabor ? [] : tools };
  if (url.includes('Expenses/Reimbursement/List.ashx')) takeExpenseTools(page);
  window.document.title = title;

  takeConditions(page, report);
  const view = currentWindow();
  if (view && title === t('库存查看')) view.hasScanf = true;
  page.searchData = { val: page.getSearchKey(), canScan: Boolean(view?.hasScanf), readonly: true };
  void load(page, 1, page.startConditions());
}

function toolsOf(page: ListPage, { tools, commandbuttons }: Report) {
  if (tools?.length) return page.dealTools(tools).filter(({ url }) => url);
  return page.dealTools(commandbuttons ?? []);
}

/** Scans with the camera; the codes go to the private script. */
export function startscan(): void {
  const document = windowDocument();
  if (document) window.LoadBillScanfBox(clone(document), () => {});
}

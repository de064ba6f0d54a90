/** Links and buttons of older pages: their attributes say what is asked of the server, and what follows. */
import { parseJson } from '@/shell/json';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';
import { isNetPage } from './page-values';
import { addMembers, app, elementById, info, page, ui } from './surface';
import { nextLevel, withoutOlderFolder } from './windows';

declare module './surface' {
  interface OlderUi {
    /** A tap on an element that leads to the server. */
    CQVMLPage(
      element: Element,
      func?: Parameters<OlderUi['CQVMLPageHandle']>[4],
      mustmenu?: unknown,
      waitmsg?: string | null,
      parms?: Record<string, unknown> | null,
      disLoadPostData?: boolean,
    ): void;
    Redirect(url: string, target?: string | null): void;
    OpenURLAsNet(url: string): void;
    getqvml(): ReturnType<typeof windowDocument>;
    fireEvent(element: Element, eventname: string): void;
    parseQVMLTable(): void;
  }
  interface OlderApp {
    CLinkHtml(
      title: string,
      url: string,
      listPower?: number | string,
      detailsPower?: number | string,
    ): string;
    OpenUrl(url: string): void;
    RegEvent(
      msgid: string,
      parms?: Record<string, unknown> | null,
      callback?: Parameters<OlderUi['CQVMLPage']>[1],
    ): void;
    RefreshPage(target?: string): void;
    LastRefreshTarget?: string;
    closeWindowForServer(): void;
    trggerClick(dbname: string): void;
    ShowAdsearchPage(
      type: string,
      obj: HTMLInputElement,
      hasAds: unknown,
      hasScanf: unknown,
      pageUrl?: string,
      tabID?: string,
    ): void;
  }
  interface OlderPage {
    __leftmenumoveEndTime: number;
    dis_refresh_CQVMLP?: OlderUi['CQVMLPage'];
    showSearchPageRxg?: 0 | 1;
    /** The host's page for lists. */
    Report?: { Data?: { body?: { report?: { adsearchs?: object[] } } } };
    /** The web view in which the host adds a record. */
    addPageWVID: string | null;
    isOpendAdd(): boolean;
    handleBillUIFields(): void;
    refreshAddPage(data?: unknown): void;
    refreshAddContractPage(): void;
    SysAddNetListItem(mxid: unknown): void;
    AddAtOnceEditListPage?(...request: unknown[]): void;
    ListPage(document: unknown): void;
  }
}

const TAPPED_AGAIN = 2000;
const AFTER_MENU = 500;

const clientPages: Record<string, string | undefined> = {
  100101: 'gps_ambitus',
  100102: 'gps',
  100103: 'AboutX',
  100104: 'advice',
};

const openHostPage = (path: string, url?: string) =>
  ui.OpenURL(`../home/${path}.html`, '', undefined, undefined, currentWindow()?.lMenuData, url, menuTop());

const menuTop = () => elementById('menubody')?.scrollTop ?? 0;

/** Opens one of the host's own pages, or runs a command of the page. */
function runClientAction(url: string): void {
  const path = clientPages[url];
  if (path) openHostPage(path, url);
  else if (Number.isNaN(Number(url))) runServerScript(url);
}

/** Whether the element was tapped a moment ago. Each tap counts, also one that is refused. */
function isTappedAgain(element: Element): boolean {
  const last = Number(element.getAttribute('lasttap'));
  element.setAttribute('lasttap', String(Date.now()));
  return Date.now() - last < TAPPED_AGAIN;
}

function addressOf(url: string, isNotification: boolean): string {
  const view = currentWindow();
  if (!isNetPage() || isNotification) return info.curr.mapurl(url);
  const address = url || view?.qvml?.url || view?.url || '';
  return /https?:/i.test(address) ? address : info.curr.getvirurl(address);
}

/** What the approval of the page's form is asked of. */
function approvalOf(address: string): string {
  const { ord = '' } = page.bill?.qvml?.body.bill ?? {};
  const query = `__sys_msgid=sdk_sys_ApproveCallBack&__cmdtag=__cmd_approve&ord=${ord}`;
  return `${address.split('?')[0]}?${query}`;
}

const isSameAsUrl = (action: string) => action === 'more' || action === 'true';

const CQVMLPage: typeof ui.CQVMLPage = (element, use, mustmenu, waitmsg, parms, withoutValues) => {
  const attribute = (name: string, usual = '') => element.getAttribute(name) || usual;
  if (isTappedAgain(element) || Date.now() - page.__leftmenumoveEndTime < AFTER_MENU) return;
  const written = attribute('action', '_url');
  const url = attribute('url');
  const isApproval = url === 'bill.approve';
  let action = isSameAsUrl(written) ? '_url' : written;
  if (action === '_none') return;
  if (action === '_client' && !isApproval) return runClientAction(url);
  if (action === 'flick') return void openHostPage('barcode');

  const method = attribute('method', 'get').toLowerCase();
  const isNotification = Boolean(attribute('isnotification'));
  const namesPage = action === '_url' || (action === 'adsearch' && url !== '0');
  let address = addressOf(namesPage ? url : '', isNotification);
  if (isApproval) {
    address = approvalOf(address);
    action = '_url';
  }
  if (isNotification) address = withoutOlderFolder(address);

  app.net.regEvent(address);
  if (!withoutValues) {
    try {
      app.getPostDatas((name, value) => app.net.addparam(name, value), method);
    } catch (error) {
      // Without all of its lines, the form isn't posted.
      return app.alert(error instanceof Error ? error.message : String(error));
    }
  }
  for (const [name, value] of Object.entries(parms ?? {})) app.net.addparam(name, String(value));
  if (waitmsg) app.net.WaitMessage = waitmsg;
  const isUrl = action === '_url';
  const msgid = String(parms?.__msgid || parms?.__msgId || (isUrl ? '' : action.replace('_', '')));
  const clientHost = (info.hosturl ?? '').toLowerCase().replace('sysa', '').replace('sysn', '');
  app.net.addparam('ClientHostUrl', clientHost);
  const { model, action: pageAction } = info.curr;
  const target = attribute('target', 'self');
  const handler = ui.CQVMLPageHandle(address, 0, mustmenu, menuTop(), use, target, written, msgid);
  const command = isUrl || action === '_refresh' ? [] : [action, url];
  return app.net.send(handler, model, pageAction, ...command);
};

/** An element with the attributes of a link, for requests that no element of the page raises. */
function link(attributes: Record<string, string>): Element {
  const made = document.createElement('a');
  for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
  return made;
}

const OpenUrl = (url: string) => ui.CQVMLPage(link({ action: '_url', target: '_blank', method: 'get', url }));

function Redirect(url: string, target?: string | null): void {
  const place = (target || 'self').toLowerCase();
  if (['parent', 'top', 'opener'].includes(place)) {
    return window.alert('ui.Redirect非self架构的跳转暂未实现，请联系前端兄台江湖救急。');
  }
  if (place !== 'self') return undefined;
  const address = info.curr.getvirurl(url);
  const { model, action } = (windowDocument() ?? {}) as { model?: string; action?: string };
  app.net.regEvent(address);
  return app.net.send(ui.CQVMLPageHandle(address, 0, 0, 0, null, 'self', 'none'), model, action);
}

const refreshWindow = (recid = '') => app.sendMessage('SysRefreshOpenerPage', { recid, tabindex: 0 });

function RefreshPage(target = ''): void {
  app.LastRefreshTarget = target;
  if (target === 'opener') refreshWindow(ui.GetOpenerWindowID());
  if (target === 'self' || target === 'window') refreshWindow(currentWindow()?.id ?? '');
}

function CLinkHtml(title: string, url: string, listPower?: unknown, detailsPower?: unknown): string {
  if (Number(listPower) !== 1) return '';
  if (Number(detailsPower) !== 1) return title;
  const virpath = windowDocument()?.header?.virpath ?? '';
  const address = /^sys[an]\//i.test(url) ? virpath + url : url;
  const made = link({
    style: 'color:#075387',
    target: '_blank',
    action: '_url',
    url: address,
    onclick: 'ui.CQVMLPage(this)',
  });
  made.textContent = title;
  return made.outerHTML;
}

/** Nothing more is posted or opened by a page that is closing. */
function leaveAdding(message: string, data?: unknown): void {
  page.dis_refresh_CQVMLP = ui.CQVMLPage;
  ui.CQVMLPage = () => {};
  app.sendMessage(message, data);
  ui.close();
}

/** How the detail editor that opened a choice list wants to go on. */
interface EditorSettings {
  ui?: { mobileedituimodel?: string };
}

function addChosen(mxid: unknown): void {
  const url = currentWindow()?.url ?? '';
  const clientwinid = (url.split('&clientwinid=')[1] ?? '').split('&')[0]!.trim();
  const tell = () => app.sendMessage('OnSysAddNetListItem', { clientwinid, mxlistid: mxid });
  const settings = parseJson<EditorSettings>(info.items(`CurrEditListPageConfig_${clientwinid}`));
  if (!settings) return tell();
  const addAtOnce = (several: 0 | 1) => {
    if (!page.AddAtOnceEditListPage) app.loadScriptFile('../skin/script/bill.listview.js', false);
    page.AddAtOnceEditListPage?.(settings, mxid, clientwinid, several, null, null);
  };
  switch (settings.ui?.mobileedituimodel || 'addmultireturnatlisteditmore') {
    case 'addmultireturnatlisteditmore':
      tell();
      return ui.toast('已成功添加该项.');
    case 'addsinglereturnatlisteditmore':
      tell();
      return ui.close();
    case 'addmultireturnataddeditmore':
      return addAtOnce(1);
    case 'addsinglereturnataddeditmore':
      return addAtOnce(0);
    default:
      return undefined;
  }
}

const ShowAdsearchPage: typeof app.ShowAdsearchPage = (type, box, hasAds, hasScanf, pageUrl, tabID) => {
  if (page.showSearchPageRxg) return;
  page.showSearchPageRxg = 1;
  setTimeout(() => (page.showSearchPageRxg = 0), 500);
  window.event?.stopPropagation();
  const isOlder = type === 'asp';
  const openSearch = (fields: unknown[] = [], url?: string) => {
    const winid = currentWindow()?.id;
    const extras = { fields, hasScanf, winid, fromtype: type, url, quickval: box.value };
    const styles = { zindex: nextLevel() };
    window.host?.webview
      .create('searchpage.html', 'searchpage', styles, { ...extras, ...(isOlder && { tabID }) })
      .show('pop-in');
  };
  if (!isOlder) {
    const { bill } = page;
    if (bill) bill.qvml = { body: { bill: { uistate: 'add' } } } as typeof bill.qvml;
    const convert = bill?.ConvertFieldForNet as ((...field: unknown[]) => unknown) | undefined;
    const fields = page.Report?.Data?.body?.report?.adsearchs ?? [];
    return openSearch(
      convert ? fields.map((field) => convert.call(bill, field, false, true)) : fields,
      pageUrl,
    );
  }
  if (!hasAds) return openSearch();
  const address = info.curr.mapurl(box.getAttribute('url'));
  const url = `${address}${address.includes('?') ? '&' : '?'}__msgId=adsearch`;
  app.net.regEvent(url);
  return app.net.send(() => openSearch(app.net.getqvml()?.body?.bill?.groups?.[0]?.fields, url));
};

const phoneFields = 'zip phone fax qq mobile phone2 bank_6 bank2_6 mobile2'.split(' ');

/** Numbers are typed on the keyboard for them. */
function handleBillUIFields(): void {
  if (windowDocument()?.body?.model !== 'bill') return;
  for (const input of document.querySelectorAll<HTMLInputElement>('input[dbname]')) {
    if (input.type === 'text' && phoneFields.includes(input.getAttribute('dbname')!)) input.type = 'tel';
  }
}

export function installLinks(): void {
  addMembers(ui, {
    CQVMLPage,
    Redirect,
    OpenURLAsNet: (url) => OpenUrl(info.curr.getvirurl(url)),
    getqvml: windowDocument,
    fireEvent: (element, name) =>
      void element.dispatchEvent(new MouseEvent(name.replace('on', ''), { bubbles: true, cancelable: true })),
    parseQVMLTable() {},
  });
  addMembers(app, {
    CLinkHtml,
    OpenUrl,
    RegEvent(msgid, parms, callback) {
      const values = Object.assign(parms ?? {}, { __msgId: msgid });
      const self = link({ action: '_url', target: 'self', method: 'get' });
      ui.CQVMLPage(self, callback, undefined, undefined, values, true);
    },
    RefreshPage,
    closeWindowForServer: () => ui.close(),
    trggerClick(dbname) {
      for (const button of document.querySelectorAll('button'))
        if (button.getAttribute('dbname') === dbname) button.click();
    },
    ShowAdsearchPage,
  });
  Object.assign(page, {
    addPageWVID: info.items('addPageWVID'),
    showSearchPageRxg: 0,
    handleBillUIFields,
    isOpendAdd: () => Boolean(page.addPageWVID && window.host?.webview.getWebviewById(page.addPageWVID)),
    refreshAddPage: (data: unknown) => leaveAdding('RefreshBillPageList', data),
    refreshAddContractPage: () => leaveAdding('CloseBillPageList'),
    SysAddNetListItem: addChosen,
    ListPage: (document: unknown) => ui.OpenURL('listbase.html', '', undefined, document),
  });
}

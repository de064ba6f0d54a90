/** How the editor starts: the order in which it, its private script and its document come together. */
import type { Component } from 'vue';
import { evaluate } from '@/document/expressions';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { titleOf } from '@/document/titles';
import { runScript } from '@/frame/reply-steps';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { clone } from '@/shell/clone';
import { registerCommands } from '@/shell/commands';
import { t } from '@/shell/language';
import { stored } from '@/shell/native';
import { mountPage } from '@/shell/page';
import type { BillRecord, Cell, Group, ListView, PageDocument } from '@/shell/page-document';
import { takesFindings } from '@/shell/scanner';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { appendRows } from './row-adding';

declare global {
  interface Window {
    /**
     * Where each field stood when the page started: the places of its group and of itself. It isn't kept up.
     */
    allFieldsIndex?: Record<string, [group: number, field: number]>;
    /** The detail list is being ticked: the tools of the top bar wait. */
    isEditModelIng?: boolean;
  }
  interface FormHooks {
    /** Opens the camera, for the button that floats over some forms. */
    startscan(): void;
  }
}

/** A page, and what draws it. */
export interface OpenedForm {
  page: EditorPage;
  view: Component;
  components?: Record<string, Component>;
}

/** Draws the page and starts it, once the shell has loaded its private script. */
export function startPage(
  choose: () => OpenedForm | Promise<OpenedForm>,
  components: Record<string, Component>,
): void {
  window.__currwin = currentWindow();
  const document = windowDocument();
  if (!document) return;
  const start = ({ page, view, components: own }: OpenedForm) =>
    mountPage(page, view, { ...components, ...own }).start(document);
  const form = choose();
  if ('page' in form) start(form);
  else void form.then(start);
}

// The steps that pages start in, each in an order of its own

/** Of several fields with one name, the first counts on most pages. */
export function indexFields(groups: Group[], lastCounts = false): Record<string, [number, number]> {
  const index: Record<string, [number, number]> = {};
  groups.forEach(({ fields = [] }, group) =>
    fields.forEach(({ dbname }, field) => {
      if (dbname && (lastCounts || !index[dbname])) index[dbname] = [group, field];
    }),
  );
  return index;
}

/** Columns that are hidden in every row have no place on the cards. */
export function hideColumns(groups: Group[]): void {
  for (const { uitype, listview } of fieldsOf(groups)) {
    if (uitype === 'listview' && listview?.headers) setColumnVisibility(listview);
  }
}

export function hideSentTitle({ groups, powercheckhack }: BillRecord): void {
  if (!String(powercheckhack).includes('SureSent')) return;
  for (const field of fieldsOf(groups)) if (field.dbname === 'Intro2') field.title = '';
}

/** A column whose attributes come to "none" before any row is known isn't shown. */
export function setColumnVisibility({ headers, showmaps = [] }: ListView): void {
  const names = new Set(headers.map(({ dbname }) => dbname));
  const itself = (name: string) => (names.has(name) ? name : undefined);
  for (const place of showmaps) {
    const header = headers[place];
    const attributes = header?.dynattributes ?? [];
    const last = attributes[attributes.length - 1];
    if (last) header!.visible = evaluate(last.v, itself, undefined) !== 'none';
  }
}

export function createRoot(page: EditorPage): void {
  page.hosturl = changePath(storedHostUrl(), (path) => path.replace(/\/+sysa(?=\/|$)/, ''));
  page.cardObj = stored('scanCardData');
  app.addMessageEvent<{ dbname: string; value: unknown }>('SysRefreshPlan_hk', (plan) =>
    window.updatePlan_hk?.(plan),
  );
  app.addMessageEvent<PageDocument>('bingfa_refres_detailList', (answer) => {
    const callback = answer?.body?.callback;
    if (callback?.newbill) window.dealListview?.(page, callback.newbill.groups ?? [], callback);
  });
}

/** What the scan overlay of the equipment pages sends: rows, and scripts of the equipment server. */
export function listenToEquipment(page: EditorPage): void {
  registerCommands({
    jumpUrl: (path: string) => window.jumpUrl?.(path),
    search: (text: string) => window.search?.(text),
  });
  app.addMessageEvent<Cell[] | null>('mesSelectProduct', (row) => {
    if (row && takesFindings()) appendRows(page, [row]);
  });
  app.addMessageEvent('mes', (script) => {
    if (typeof script === 'string' && takesFindings()) runScript(script);
  });
}

export function startscan(): void {
  const document = windowDocument();
  if (document) window.LoadBillScanfBox(clone(document), () => {});
}

const holds = (title: string | undefined, word: string) => Boolean(title?.includes(t(word)));

/** Makes a bill that of the page, with its title and its tools. */
export function takeBill(page: Pick<EditorPage, 'bill' | 'topbar'>, bill: BillRecord): void {
  page.bill = bill;
  const title = titleOf(bill);
  // A button that a script adds to those of the bill stands in the bar, too.
  page.topbar = { topbarTitle: title, tools: bill.tools ?? (bill.cmdbuttons ??= []) };
  window.document.title = title;
}

/** Shows a document: the page's own, or a newer one. */
export function showDocument(page: EditorPage, document: PageDocument): void {
  const bill = document.body.bill ?? {};
  page.cfmBtnText = t('保存');
  page.qvml = document;
  page.pageType = document.header.version === 'net' ? 'listview' : 'source';
  window.readonlyCallback?.(bill);
  takeBill(page, bill);
  page.checkCfmBtn();
  page.isMesCare = Boolean(window.mxdelete);
  page.isAndengInsert = Boolean(window.andenginsert);
  if (page.isScanWindow) window.addSacnTools?.();

  const groups = page.bill.groups ?? [];
  window.productChange?.(groups);
  window.updateProduct?.(groups);
  window.dealBxData?.();
  window.DealInitPageData?.();
  window.ShenPiData?.(bill);
  if (document.url?.includes('Expenses/Reimbursement/PaySharing.ashx')) page.isShowPayShareTitle = false;
  if (window.mesupdatebtn) {
    page.bottomTools.btns = (bill.cmdbuttons ?? []).slice(0, 2);
    page.bottomTools.onlyHasBtns = true;
  }
  if (hasUnitFormula(page.topbar.topbarTitle)) page.dealCommUnitAttr();
  showBudgetCurrency(groups);
  page.dealBottomBtns();
  if (window.geXingHua) setTimeout(() => window.geXingHua?.(), 100);
  window.dealBxBtnData?.();
}

const hasUnitFormula = (title: string) => holds(title, '编辑明细项') || title.startsWith(t('明细编辑'));

/** The remaining budget is shown in the form's currency. */
function showBudgetCurrency(groups: Group[]): void {
  const fields = fieldsOf(groups.filter(({ title, caption }) => holds(title || caption, '基本信息')));
  const currency = String(lastNamed(fields, 'BzName')?.value ?? '');
  for (const field of fields) if (field.dbname === 'BudMoney') field.fronttext = currency;
}

/** How the detail page starts, and how it takes its document: the one that it was opened with, or a newer one. */
import type { Component } from 'vue';
import { statusClass } from '@/cards/status-tags';
import { isSet } from '@/document/values';
import { fieldsOf, optionOf } from '@/document/form-fields';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { ownEnvelope } from '@/frame/server-links';
import type { Tool } from '@/frame/tools';
import { changePath, storedHostUrl } from '@/shell/addresses';
import { postWithoutAsking } from '@/shell/consent';
import { t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { mountPage } from '@/shell/page';
import type { BillRecord, Field, Group, ListView, PageDocument } from '@/shell/page-document';
import { renewOn } from '@/shell/refresh';
import type { RequestOptions } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { DetailPage } from './detail-page';
import { anchorOf, groupTitle, heading } from './group-kinds';
import { detailHooks } from './hooks';
import type { ShownLine } from './line-forms';
import { showDisplays } from './row-displays';
import { stampState } from './stamps';

/** Draws the page, once the shell has loaded its private script. */
export function startPage(state: DetailPage, view: Component): void {
  window.__currwin = currentWindow();
  const document = windowDocument();
  if (!document) return;
  detailHooks().Formathtml ??= showDisplays;
  state.hosturl = changePath(storedHostUrl(), (path) => path.replace('/sysa', ''));
  const page = mountPage(state, view, { ...fieldComponents, ...frameComponents });
  renewOn<{ recid?: string } | null>('SysRefreshOpenerPage', (message) => {
    if (message && message.recid === currentWindow()?.id) void page.billdoReresh();
  });
  renewOn('onRefreshMessage', () => setTimeout(() => page.billdoReresh(), 100));
  page.pageReady(document);
}

/** Asks for a document. An answer that comes after a newer one is dropped. */
const ask = latest();

const fetchPage = () =>
  postWithoutAsking(window.getvirurl(currentWindow()?.url), ownEnvelope(), { unguarded: true });

/** Asks for the page anew. When that fails, it keeps what it shows. */
export function refresh(page: Pick<DetailPage, 'pageReady'>): Promise<void> {
  return ask(fetchPage(), (answer) => takeAnswer(page, answer));
}

/** The page's own document is that of the first tab. Under another one, that tab's document comes anew, too. */
export async function refreshTabs(page: DetailPage): Promise<void> {
  await ask(fetchPage(), (answer) => takeTab(page, answer, 0), 0);
  const { groups, groupIndex } = page;
  if (groupIndex) await openTab(page, groups[groupIndex]!, groupIndex, { unguarded: true });
}

export async function changeTab(page: DetailPage, tab: Field, index: number): Promise<void> {
  if (index === page.groupIndex) return;
  page.groupIndex = index;
  // The user has been told of a failure by then.
  await openTab(page, tab, index).catch(() => undefined);
  if (page.groupIndex === index) page.groupIndex = page.shownTab;
}

const openTab = (page: DetailPage, { value }: Field, index: number, options?: RequestOptions) =>
  ask(
    postWithoutAsking(window.getvirurl(String(value ?? '')), window.getParams(), options),
    (answer) => takeTab(page, answer, index),
    index,
  );

/** The user may have gone to another tab meanwhile. */
function takeTab(page: DetailPage, answer: PageDocument | undefined, index: number): void {
  if (page.groupIndex === index && takeAnswer(page, answer)) page.shownTab = index;
}

/** Shows what the server has answered, if it is a bill. */
function takeAnswer(page: Pick<DetailPage, 'pageReady'>, answer: PageDocument | undefined): boolean {
  if (!answer?.body?.bill) return false;
  page.pageReady(answer);
  return true;
}

export function showDocument(page: DetailPage, document: PageDocument): void {
  const { header, body, language, url = '' } = document;
  const bill = body.bill ?? {};
  const groups = bill.groups ?? [];
  for (const { listview } of fieldsOf(groups)) if (listview) removeMarks(listview);
  page.qvml = document;
  page.bill = bill;
  if (url.includes('ConstructionMobileTaskDetails') && bill.name?.includes(t('施工任务')))
    page.isLabor = true;
  if (typeof language === 'object' && language.languageType === 'en') page.languageType = 'en';
  page.pageType = header.version === 'net' ? 'listview' : 'source';

  const title = bill.caption || bill.ui?.title || '';
  Object.assign(page, { wState: 0, wUseType: '', baseGroupTitleStatus: noStatus(), setmoreStatus: 0 });
  takeTools(page, bill);
  page.topbar = { ...page.topbar, topbarTitle: title };
  window.document.title = title;
  if (title === t('产品详情')) void page.checkProduct();

  for (const group of groups) {
    group.caption = groupTitle(group);
    if (tellsState(title, group)) group.fields.forEach((field) => takeState(page, field));
    if (isSet(group.visible)) group.fields.forEach((field) => completeField(group, field));
    else if (title === t('产品追溯') && group.dbname === 'base') page.groups = group.fields.slice(0, 2);
  }
  page.billNavs = groups.filter(({ visible }) => isSet(visible)).map(entryOf);
  if (header.scripttext?.includes('window.ShowMoreChange()')) {
    page.setmoreStatus = 1;
    void page.setMore();
  }
  if (title === t('采购详情')) void page.getCaigouBudgetData();
}

const MARK = '@quorvel';

/** Captions carry a mark of the server behind their text. */
function removeMarks({ vheaders }: ListView): void {
  for (const caption of vheaders?.[0] ?? []) {
    if (caption.text?.includes(MARK)) caption.text = caption.text.split(MARK)[0];
  }
}

function takeTools(page: DetailPage, { tools, cmdbuttons, uitype }: BillRecord): void {
  const all: Tool[] = tools ?? cmdbuttons ?? [];
  const adding = all.filter(({ ico }) => ico === 'contractbill');
  page.bottomBar = adding.slice(-1);
  page.topbar.tools = all.filter(({ ico, visible }) => {
    const isElsewhere =
      ico === 'contractbill' || (uitype === 'bill.product.content' && ico === 'contractlist');
    return !isElsewhere && visible !== false;
  });
}

export const noStatus = () => ({
  title: '',
  status: '',
  statusClassname: '',
  isCombinationRow: false,
  isFieldsMarginTop: false,
});

const stateGroups = ['基本信息', '调拨信息', '派工产品'];
const statePages = ['申请详情', '调拨详情', '调拨信息', '生产派工详情'];

/** On some pages the state of the bill isn't a line among others. */
const tellsState = (title: string, { caption }: Group) =>
  stateGroups.some((word) => caption === t(word)) && statePages.some((word) => title === t(word));

function takeState(page: DetailPage, field: Field): void {
  const { dbname = '', value, defvalue } = field;
  const text = String(value ?? '');
  const status = page.baseGroupTitleStatus;
  if (['ApproveStatus', 'Complete1Name', 'UseType'].includes(dbname)) field.visible = field.nshow = false;
  if (dbname === 'ApproveStatus' || dbname === 'Complete1Name') page.wState = stampState(text) || page.wState;
  else if (dbname === 'UseType') page.wUseType = text || String(defvalue ?? '');
  else if (dbname === 'title') status.title = text;
  else if (dbname === 'prostatus') {
    const statusClassname = `list-status-${statusClass(text)}`;
    Object.assign(status, {
      status: text,
      statusClassname,
      isCombinationRow: true,
      isFieldsMarginTop: true,
    });
  }
}

/** The address of a signature; the name of the choice that a field of the base data stands for. */
function completeField({ dbname }: Group, field: ShownLine): void {
  if (field.type === 'image' && field.text) field.srcUrl = `${storedHostUrl()}/${field.text}`;
  if (dbname !== 'base' || field.uitype !== 'boolbox') return;
  const chosen = optionOf(field.source, field.value);
  if (chosen) field.text = chosen.n;
}

function entryOf(group: Group) {
  if (group.title && !group.dbname) group.dbname = `dbname_${Math.floor(Math.random() * 1_000_001)}`;
  return { caption: heading(group), id: anchorOf(group) };
}

/** What a change does at once on stocktaking and packing pages, before the server is asked about it. */
import { clone } from '@/shell/clone';
import type { CallbackRecord, Field, Group } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { fieldNamed } from './form-fields';
import { changed } from './answer-merge';
import { titleHolds } from './titles';

declare global {
  interface PageRoot {
    /** On the form of a stocktaking plan: the groups of the counted rows and of their filter, and which is shown. */
    detailGroup?: Group;
    screenGroup?: Group;
    isShowTab?: boolean;
    /** Which of them is open: 0 for the filter, 1 for the rows. */
    isDetail?: number;
    /** The list of the counted rows has come anew. */
    takeNewLines?(): void;
  }
  interface FormHooks {
    /** Asks whether what was counted or packed may be cleared, since the form's type has changed. */
    onSwitch?(type?: unknown, request?: unknown): void;
    /** The stocktaking type of the form. */
    getSort1?(): unknown;
  }
}

const DETAILS = '盘点明细';
const FILTER = '明细过滤';

/** Empties the counted rows, which belong to the old choice. */
function clearDetails(page: PageRoot): void {
  page.detailList = [];
  // The group may show the filter in their place.
  if (page.lvwData?.listview) page.lvwData.listview.rows = [];
  for (const group of page.bill?.groups ?? []) {
    if (!titleHolds(group.title, DETAILS)) continue;
    const list = fieldNamed(group.fields, 'detailInfoListView')?.listview;
    if (list) list.rows = [];
  }
}

/**
 * A plan is made for the rows that a filter finds, or for rows that the user adds: form "1". When it is changed later,
 * the user only adds.
 */
function showForm(page: PageRoot): void {
  const { ui, groups } = windowDocument()?.body.bill ?? {};
  if (!page.bill?.groups || !titleHolds(ui?.title, '盘点计划')) return;
  const isNew = titleHolds(ui?.title, '盘点计划添加');
  const fields = groups?.[0]?.fields;
  const form = fieldNamed(fields, 'PdForm') ?? fields?.[8];
  const isListed = String(form?.value) === '1';
  if (isNew) {
    page.isShowTab = isListed;
    page.isDetail = 0;
  }
  page.bill.groups = page.bill.groups.map((group) => {
    if (isNew && titleHolds(group.title, FILTER)) {
      const fields = group.fields.map((field) =>
        field.dbname === 'btnHtml' ? changed(field, { visible: false, nshow: false }) : field,
      );
      page.screenGroup = clone({ ...group, fields });
      return { ...group, fields, visible: false };
    }
    if (!titleHolds(group.title, DETAILS)) return group;
    const fields = isNew ? clone(page.screenGroup?.fields ?? group.fields) : group.fields;
    return { ...group, fields, visible: isListed };
  });
}

/** Whether the server is still to be asked about the event. */
export function takeEvent(event: string, page: PageRoot): boolean {
  switch (event) {
    case 'PdStocktakingTypeChangeEvent':
      if (!page.detailList?.length || !window.onSwitch) return true;
      // The page asks the server as soon as the user agrees.
      window.onSwitch(window.getSort1?.());
      return false;
    case 'ChooseWorkType': {
      // Here, too, when something is packed.
      const isAsked = Boolean(page.detailList?.length && window.onSwitch);
      window.onSwitch?.(1);
      return !isAsked;
    }
    case 'PdMethodChangeEvent':
      clearDetails(page);
      return true;
    case 'PdPdFormChangeEvent':
      clearDetails(page);
      showForm(page);
      return false;
    default:
      return true;
  }
}

/** The form of a plan keeps its groups when its method changes; only the list of its counted rows comes anew. */
export function renewDetails(page: PageRoot, { layouts = [], newbill }: CallbackRecord): void {
  const renewed = new Map<string | undefined, Field>();
  for (const [g, { fields = [] }] of layouts.entries()) {
    fields.forEach(({ updated }, f) => {
      const field = updated && newbill?.groups?.[g]?.fields[f];
      if (field) renewed.set(field.dbname, field);
    });
  }
  const { detailGroup } = page;
  if (!detailGroup?.fields.some(({ dbname }) => renewed.has(dbname))) return;
  const fields = detailGroup.fields.map((field) => renewed.get(field.dbname) ?? field);
  page.detailGroup = { ...detailGroup, fields };
  page.takeNewLines?.();
}

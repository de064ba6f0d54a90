/** What a choice in the head of a plan does to the groups below it. */
import { changed } from '@/document/answer-merge';
import { fieldNamed } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { clone } from '@/shell/clone';
import type { CallbackRecord, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { StockPlan } from './stock-plan';
import { LINES } from './stocktaking-page';

/** Empties the lines, which belong to the old choice. */
export function clearLines(page: StockPlan): void {
  page.detailList = [];
  // The group may show the filter in their place.
  if (page.lvwData?.listview) page.lvwData.listview.rows = [];
  for (const group of page.bill.groups ?? []) {
    const list = page.isDetails(group) && fieldNamed(group.fields, LINES)?.listview;
    if (list) list.rows = [];
  }
}

/**
 * A plan is made for the rows that a filter finds, or for rows that the user adds: form "1". When it is changed later,
 * the user only adds.
 */
export function showChosenWay(page: StockPlan): void {
  const { ui, groups } = windowDocument()?.body.bill ?? {};
  if (!page.bill.groups || !titleHolds(ui?.title, '盘点计划')) return;
  const isNew = titleHolds(ui?.title, '盘点计划添加');
  const fields = groups?.[0]?.fields;
  const form = fieldNamed(fields, 'PdForm') ?? fields?.[8];
  const isListed = String(form?.value) === '1';
  if (isNew) {
    page.isShowTab = isListed;
    page.isDetail = 0;
  }
  page.bill.groups = page.bill.groups.map((group) => {
    if (isNew && titleHolds(group.title, '明细过滤')) {
      const fields = group.fields.map((field) =>
        field.dbname === 'btnHtml' ? changed(field, { visible: false, nshow: false }) : field,
      );
      page.screenGroup = clone({ ...group, fields });
      return { ...group, fields, visible: false };
    }
    if (!page.isDetails(group)) return group;
    const fields = isNew ? clone(page.screenGroup?.fields ?? group.fields) : group.fields;
    return { ...group, fields, visible: isListed };
  });
}

/** The lines of a method come anew; all else on the form stays. */
export function takeLinesAnew(page: StockPlan, { layouts = [], newbill }: CallbackRecord): void {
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
  page.takeNewLines();
}

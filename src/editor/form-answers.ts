/** Takes the groups that the server made anew into the form and into the page's document. */
import { toRaw } from 'vue';
import { type DetailList, listsOf } from '@/document/detail-list';
import { fieldsOf } from '@/document/form-fields';
import { fixedDecimals } from '@/document/numbers';
import { mergePageData, type PageDataOptions } from '@/document/page-data';
import { isEmpty } from '@/document/values';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { CallbackRecord, Field, Group } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { keepFields } from './kept-fields';

declare global {
  interface FormHooks {
    /** Takes the answer to a change into the form; cards are made from it elsewhere. */
    dealPageData(answer: CallbackRecord): void;
    /** Makes the detail list of these groups the page's own, and writes their numbers with their decimals. */
    syncBill(groups: Group[]): void;
    /** Decides whether a form that is scanned into has buttons at its foot. */
    updateBottomButtonsVisible?(): void;
    /** Looked for: the page edits one line of a contract. */
    contractmxedit?: unknown;
  }
}

type Answered = Pick<EditorPage, 'bill' | 'qvml'>;

/** The groups of a form with an answer taken in. */
export function mergedGroups(
  { bill, qvml }: Answered,
  answer: CallbackRecord,
  options?: Partial<PageDataOptions>,
): Group[] {
  const groups = toRaw(bill.groups ?? []);
  const newbill = answer.newbill && {
    ...answer.newbill,
    groups: keepFields(fieldsOf(groups), answer.newbill.groups ?? []),
  };
  const showsFirstLink = Boolean(window.updateListviewRow);
  return mergePageData(groups, { ...answer, newbill }, { header: qvml.header, showsFirstLink, ...options });
}

export function dealPageData(page: EditorPage, answer: CallbackRecord): void {
  tellTools(page, answer);
  const { takesOnlyUpdated, keepsGroups, isScanWindow } = page;
  page.bill.groups = mergedGroups(page, answer, { takesOnlyUpdated, keepsGroups, showsLinks: isScanWindow });
  window.dealBxData?.();
  if (isScanWindow) {
    window.updateBottomButtonsVisible?.();
    return;
  }
  for (const { dbname, listview } of fieldsOf(answer.newbill?.groups)) {
    if (!listview?.rows) continue;
    if (dbname === 'shipaddresslist') page.hasShipAddress = listview.rows.length > 0;
    if (dbname === 'addresslist') page.hasAddress = listview.rows.length > 0;
  }
}

const isTools = ({ dbname }: { dbname?: string }) => dbname === 'ToolsJsonResult';

/** The tools of a production report were assigned anew: tells the scripts that store them. */
export function tellTools({ bill }: Pick<EditorPage, 'bill'>, { layouts = [] }: CallbackRecord): void {
  const change = layouts.flatMap(({ fields = [] }) => fields).find(isTools)?.newattributes?.[0];
  if (!change || !fieldsOf(bill.groups).some(isTools)) return;
  const text = String(change.v ?? '');
  app.sendMessage('utensilsManager', {
    encodeData: app1.base64.encode(text),
    oldData: parseJson(text) ?? {},
    UsedNum: text ? 1 : 0,
  });
}

export function syncBill(page: EditorPage, groups: Group[]): void {
  writeNumbers(groups);
  for (const list of listsOf(page)) {
    const field = page.linesIn(groups, list, 'synced');
    if (field) takeDetailList(page, list, field, groups);
  }
}

function writeNumbers(groups: Group[]): void {
  for (const field of fieldsOf(groups)) {
    const { uitype, dbname, numbit, value, defvalue } = field;
    if (uitype !== 'numberbox' || window.isCustomField(dbname)) continue;
    if (dbname === 'AssistNum' && window.contractmxedit) continue;
    const places = Number(numbit) || windowDocument()?.header.numberbit;
    const given = isEmpty(value) ? defvalue : value;
    if (places === undefined || isEmpty(given) || Number.isNaN(Number(given))) continue;
    field.value = field.defvalue = fixedDecimals(Number(given), places);
  }
}

/**
 * Takes the field of a list from other groups: the form's own field of the same name gives way to it. Its group keeps
 * the title that it has on the page.
 */
export function takeDetailList(page: EditorPage, list: DetailList, field: Field, groups: Group[]): void {
  if (field.listview) list.field = field;
  if (!field.dbname) return;
  for (const group of page.bill.groups ?? []) {
    const place = group.fields.findIndex(({ dbname }) => dbname === field.dbname);
    if (place < 0) continue;
    if (toRaw(group.fields[place]) !== toRaw(field)) group.fields[place] = field;
    for (const given of groups) {
      if (given.dbname === group.dbname || isListOnly(given)) given.title = group.title;
    }
    return;
  }
}

const isListOnly = ({ title, fields = [] }: Group) =>
  title === t('基本信息') && fields.length === 1 && fields[0]!.uitype === 'listview';

/** The values that a bill page posts with each of its commands. */
import { toRaw } from 'vue';
import type { BillRecord, Cell, Field, Group, ListView } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { keepsPlace } from '@/shell/tidy-document';
import { listTextToPost } from './card-values';
import { listsOf } from './detail-list';
import { placesOf } from './detail-rows';
import { fieldsOf } from './form-fields';
import { listViewText, UnreadableCell } from './list-view-text';
import { decimalText } from './numbers';
import { isSet } from './values';

/**
 * Names and values in the order in which they are posted. `set` adds to them, or changes a value in its place.
 * (The members of a plain object wouldn't keep the order where names look like numbers.)
 */
export type BillValues = Map<string, unknown>;

declare global {
  interface BillMembers {
    /** Everything that the page posts of its bill. */
    NetVerGetBillCBParams(): BillValues;
    /** The list views alone: what a product list needs to know of the rows that are already there. */
    NetVerGetBillListCBParams(): BillValues;
    /** The text of a list view, with the values of its cards; nothing when no ticked row is to be posted. */
    GetLvwData(list: ListView): string | undefined;
    /** The text of the rows up to a place, as they stand. */
    GetListViewData(field: Field, index: number): string;
    /** One value for each column, as cell callbacks post a row. */
    lvwGetBackRowData(list: ListView, index: number): unknown[];
  }
  interface AppMembers {
    /** With the method "post", reports each value of the form. */
    getPostDatas(callback: ReportValue, method: string): void;
  }
  interface FormHooks {
    /** May change a field just before its value is posted. */
    applyCommit?(field: Field): void;
  }
}

type ReportValue = (
  dbname: string | undefined,
  value: Field['value'],
  text: Field['text'],
  uitype?: string,
) => void;

/** The bill commands behind the keys of tool buttons. */
export const actionReflect: AppMembers['actionReflect'] = {
  'bill.dosave': 'SysBillSave',
  'bill.dodelete': 'SysBillDelete',
  'bill.callback': 'SysBillCallBack',
  OnTempSave: 'OnTempSave',
};

/** The name under which a field is posted. */
export const nameOf = (field: Pick<Field, 'dbname' | 'id'>) => field.dbname || field.id || '';
const isListView = (field: Field) => field.uitype === 'listview';
const textOfList = ({ listview }: Field) => (listview ? Bill.GetLvwData(listview) : undefined);

/** The numbers of records that are posted even where the field that holds them is hidden. */
const postedWhenHidden = ['AcceptanceCode', 'ExploreBH'];

function isPosted({ uitype, display }: Field, name: string): boolean {
  if (uitype === 'autosnbox' && display === 'hidden') return postedWhenHidden.includes(name);
  return uitype !== 'nullspace';
}

/** The lists of expenses whose cards post one amount each, under the number of their record. */
const amountLists = ['@paybxlist', '@payjk'];

function postField(field: Field, values: BillValues): void {
  const name = nameOf(field);
  if (keepsPlace(field)) return;
  if (isListView(field)) values.set(name, textOfList(field));
  else if (field.type === 'listview' && amountLists.includes(field.id ?? '')) postAmounts(field, values);
  else if (field.children?.length) {
    for (const child of field.children) values.set(nameOf(child), child.value || child.text || '');
  } else if (isPosted(field, name)) {
    // A number is posted as text, since a plain 0 would count as empty.
    if (typeof field.value === 'number') toRaw(field).value = decimalText(field.value);
    window.applyCommit?.(field);
    values.set(name, field.value || field.text || '');
  }
}

function postAmounts(field: Field, values: BillValues): void {
  const rows = (field.source?.table?.rows ?? []) as Cell[][];
  const [list] = listsOf(window.newApp ?? {});
  placesOf(list!.rawCards(), rows).forEach((place, card) => {
    values.set(`payjk_${String(rows[place]![0])}`, card.details[0]?.value || '');
  });
}

const isFieldShown = ({ nshow, visible }: Field) => isSet(nshow) || isSet(visible);

/** What the page shows of a group, as the server keeps it. */
export const layoutOf = ({ dbname, visible, fields = [] }: Group, isShown = isFieldShown) => ({
  DBName: dbname,
  Visible: visible,
  Fields: fields.map((field) => ({
    DBName: field.dbname,
    ui: `1,1,1,${isShown(field) ? 1 : 0}`,
  })),
});

/** A list that can't be read stops the post; without a word the button would seem dead. */
function orTellWhy<Result>(write: () => Result): Result {
  try {
    return write();
  } catch (error) {
    if (error instanceof UnreadableCell) ui.error(error.message);
    throw error;
  }
}

/** A cell that is a record posts its value, or else its members as texts. */
function rowValue(cell: unknown): unknown {
  if (cell === null || typeof cell !== 'object') return cell;
  const { fieldvalue } = cell as { fieldvalue?: unknown };
  if (fieldvalue !== undefined && fieldvalue !== null) return fieldvalue;
  const texts: Record<string, string> = {};
  for (const [name, member] of Object.entries(cell)) texts[name] = String(member);
  return app.GetJSON(texts);
}

/** What short forms about one list post: of each field the first value that it has, and the rows of the list. */
export function valuesWithList({ ui, groups = [] }: BillRecord, list?: ListView): BillValues {
  const values: BillValues = new Map();
  for (const field of fieldsOf(groups)) {
    const { value, defvalue, text, listview } = field;
    const rows = list ?? listview;
    values.set(
      nameOf(field),
      isListView(field) && rows ? Bill.GetLvwData(rows) : value || defvalue || text || '',
    );
  }
  values.set('__billuiinfo', JSON.stringify(ui));
  return values.set('__uilayout', JSON.stringify(groups.map((group) => layoutOf(group))));
}

export const billValueMembers = {
  NetVerGetBillCBParams() {
    const bill = windowDocument()?.body.bill;
    const groups = window.newApp?.bill?.groups ?? bill?.groups ?? [];
    const values: BillValues = new Map([['__billuiinfo', JSON.stringify(bill?.ui)]]);
    const layout = groups.map((group) => {
      const record = layoutOf(group);
      for (const field of group.fields ?? []) postField(field, values);
      return record;
    });
    return asRecord(values.set('__uilayout', JSON.stringify(layout)));
  },

  NetVerGetBillListCBParams() {
    const chosen = window.newApp?.lvwData;
    const groups = windowDocument()?.body.bill?.groups;
    const lists = chosen?.listview ? [chosen] : fieldsOf(groups).filter(isListView);
    return asRecord(new Map(lists.map((field) => [nameOf(field), textOfList(field)])));
  },

  GetLvwData: (list) =>
    orTellWhy(() => (window.newApp?.detailList ? listTextToPost(window.newApp, list) : listViewText(list))),

  GetListViewData: ({ listview }, index) =>
    orTellWhy(() => (listview ? listViewText(listview, listview.rows.slice(0, index + 1)) : '')),

  lvwGetBackRowData: ({ headers, rows }, index) => headers.map((_, place) => rowValue(rows[index]?.[place])),
} satisfies Partial<BillMembers>;

export function getPostDatas(callback: ReportValue, method: string): void {
  if (method !== 'post') return;
  const leavesOutRanges = windowDocument()?.header.version === 'net';
  const isReported = (field: Field) =>
    !keepsPlace(field) && !isListView(field) && !(leavesOutRanges && field.drformat === 'range');
  const fields = fieldsOf(window.newApp?.bill?.groups);
  for (const field of fields.filter(isReported)) {
    if (field.uitype === 'htmlfield') {
      for (const { dbname, value, text, uitype } of (field.children ?? []).filter(isReported)) {
        callback(dbname, value ?? '', text ?? '', uitype);
      }
    } else callback(field.dbname, field.value, field.text ?? '', field.uitype);
  }
}

/** The values, which private scripts also read, add and leave out as members of a record. */
export const asRecord = (values: BillValues): BillValues =>
  new Proxy(values, {
    get(map, name) {
      const member: unknown = Reflect.get(map, name, map);
      return typeof member === 'function' ? member.bind(map) : (member ?? map.get(name as string));
    },
    has: (map, name) => name in map || map.has(name as string),
    set: (map, name, value) => Boolean(map.set(name as string, value)),
    deleteProperty: (map, name) => map.delete(name as string) || true,
    ownKeys: (map) => [...map.keys()],
    getOwnPropertyDescriptor: (map, name) =>
      map.has(name as string)
        ? { value: map.get(name as string), configurable: true, enumerable: true, writable: true }
        : undefined,
  });

/** Everything that the page posts of its form, as it is now. */
export const formValues = (): BillValues => Bill.NetVerGetBillCBParams();

/** What the last field of one of these names holds; it may be a part of a composite one. */
export function heldUnder(...names: string[]): Field['value'] {
  let held: Field['value'];
  app.getPostDatas((name = '', value) => {
    if (names.includes(name)) held = value;
  }, 'post');
  return held;
}

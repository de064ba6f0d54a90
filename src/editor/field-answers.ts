/** A choice in a field may concern the rest of the form: the server is told, and its answer changes the form. */
import { toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { listsOf } from '@/document/detail-list';
import { eventName, fieldCallback } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { Act, callbackOf, CELL_UPDATE, fieldEvent, type Question, tellServer } from '@/document/questions';
import { isEmpty } from '@/document/values';
import { runScript } from '@/frame/reply-steps';
import { addressValue, withParameter } from '@/shell/addresses';
import type { CallbackRecord, Cell, Field, FieldCallback, Group, PageDocument } from '@/shell/page-document';
import { consentValue, isQuestion } from '@/shell/questions';
import { isCommand } from '@/shell/server-script';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { form } from './editor-script';
import { LinesBefore } from './lines-before';
import { areSameLines } from './same-lines';
import { isToldInPart } from './server-lines';
import { leaveLocations, WAREHOUSE } from './storage-locations';

/** What a field hands over: a picked row, an option or a person, with the event that tells the server. */
export interface Choice extends Partial<Record<string, unknown>> {
  dbname?: string;
  callback?: FieldCallback | FieldCallback[];
  /** The field itself, where the rest is a picked row. */
  src?: Field;
  /** The event as older documents write it: "name:event:...". */
  action?: string;
}

declare global {
  interface FormHooks {
    /** Which of the entries that were made since a choice stand, whatever its answer brings. */
    entriesSince?(choice: Choice): Question['stands'];
    /** Called at each choice, before anything else. */
    addTaskUtensils?(choice: unknown): void;
    /**
     * For events whose answers leave alone what was entered since the choice: gives what judges those entries when
     * the answer has come.
     */
    judgeEntries?(event: string): (() => void) | undefined;
    /** Changes the groups of an acceptance: the form's own, and those of the answer. */
    listCallbackListview?(groups: Group[]): void;
    /** Looked for, like `andenginsert`: the cards stay as they are. */
    meshandle?: unknown;
    longterminsert?: unknown;
    /** The user has answered the question that a choice has led to, and the server has taken it. */
    initListviewData?(answer: unknown): void;
  }
}

/** The choice that the server has asked about last. */
let asked: { choice: Choice; act: Act } | undefined;

export function takeChoice(page: EditorPage, choice: Choice, goesOn?: unknown): Promise<void> | void {
  window.addTaskUtensils?.(choice);
  if (window.listCallback && !goesOn) return window.listCallback(page, choice);
  fillFields(page, choice);
  followWarehouse(page, choice);
  if (choice.dbname === ACCEPTANCE) window.listCallbackListview?.(page.bill.groups ?? []);
  const question = questionAfter(choice);
  if (!question) return undefined;
  const complete = (posted: BillValues) => {
    question.complete?.(posted);
    addConsent(posted);
    addChoice(posted, choice);
  };
  // What the user agrees to is still what he did then.
  const agreed = window.listCallbackConfirmData && toRaw(asked?.choice) === toRaw(choice) && asked?.act;
  asked = undefined;
  if (agreed) return agreed.tell();
  const { event } = question;
  const judge = window.judgeEntries?.(event);
  const stands = judge ? () => true : window.entriesSince?.(choice);
  const asksAgain = judge && 'when overtaken';
  const act = new Act({ ...question, complete, stands, asksAgain }, (answer) => {
    if (isQuestion(answer)) asked = { choice, act };
    takeAnswer(page, choice, event, answer);
    if (callbackOf(answer)) judge?.();
  });
  return act.tell();
}

const ACCEPTANCE = 'AcceptanceType';

/** The locations of another warehouse leave the lines; a server that is told of all lines sees to that itself. */
function followWarehouse(page: EditorPage, { dbname, src }: Choice): void {
  if (page.tellsOnlyTicked && (dbname ?? src?.dbname) === WAREHOUSE) leaveLocations(page);
}

/** For private scripts: tells the server of a text that was entered, as of a choice. */
export function tellText(field: Field): void {
  const callback = fieldCallback(field);
  if (callback) void form().listCallback({ ...field, callback } as Choice);
}

/** A chosen contact brings a telephone number along. On some pages, all fields take what the chosen row has for them. */
function fillFields({ bill, choicesFillForm }: EditorPage, choice: Choice): void {
  const cells = new Map(Object.keys(choice).map((name) => [name.toLowerCase(), choice[name]]));
  // A field may hand over its own record, which is no row.
  const fillsAll = choicesFillForm && !choice.uitype;
  for (const field of fieldsOf(bill.groups)) {
    const name = field.id || field.dbname || '';
    const isPhone = name === 'Mobile';
    const key = name.toLowerCase();
    if (!cells.has(key) || !(isPhone || (fillsAll && key !== 'potype'))) continue;
    field.value = cellContent(cells.get(key)).value as Field['value'];
    if (isPhone) field.text = field.value;
  }
}

/** What the server is asked. Nothing when the choice concerns no other field. */
function questionAfter(choice: Choice): Question | undefined {
  const { src, action } = choice;
  const event = src && eventName(src);
  if (event) return fieldEvent(event);
  if (src?.url) return src.id === 'repair_sl' ? refreshOfRepair(src) : undefined;
  if (action) return olderEvent(action.split(':')[1] ?? '');
  const own = eventName(choice);
  return own ? fieldEvent(own) : undefined;
}

const refreshOfRepair = ({ id = '', url = '', value }: Field): Question => ({
  event: id,
  url: window.getvirurl(`${url.replace('list.asp', 'DealAdd_refresh.asp')}&listID=${addressValue(value)}`),
  command: ['bill', 'init'],
});

/** The same as older documents name it. */
export const olderEvent = (event: string): Question => ({
  event,
  url: withParameter(windowDocument()?.url ?? '', '__msgid=sysfieldcallback'),
  complete: (posted) => posted.set('__billbackevent', event),
});

/** The user's answer to a question that the choice has led to. */
export function addConsent(posted: BillValues): void {
  const { listCallbackConfirmData: consent, sysbreakscriptitem_: sign } = window;
  if (consent && sign) posted.set(...consentValue(consent));
}

/** What was picked counts over what the form holds under the same name. */
export function addChoice(posted: BillValues, choice: Choice): void {
  const picked = new Map(Object.keys(choice).map((name) => [name.toLowerCase(), choice[name]]));
  for (const name of posted.keys()) {
    const key = name.toLowerCase();
    if (!picked.has(key)) continue;
    const { value } = cellContent(picked.get(key));
    // Without a person the form's own stays, and the server says what is wrong.
    if (key !== 'person' || !isEmpty(value)) posted.set(name, value);
  }
}

function takeAnswer(page: EditorPage, choice: Choice, event: string, answer: PageDocument | string): void {
  if (typeof answer === 'string') {
    if (isQuestion(answer)) window.listCallbackConfirm?.(choice, answer);
    return;
  }
  const { callback = {} } = answer.body ?? {};
  const { scripttext: script = '' } = callback;
  const chosen = choice.dbname ?? choice.src?.dbname;
  if (script.includes(CELL_UPDATE)) {
    if (event !== 'KuoutPersonChangeCallBack') updateCells(page, callback);
    window.dealPageData(callback);
  } else if (/ui\.Redirect|UpdatePriceDetailFields|RefreshDetailPrices/.test(script)) {
    runScript(script);
  } else {
    const groups = callback.newbill?.groups;
    if (groups && page.takeNewGroups(groups)) return;
    keepLines(page, callback);
    if (groups) takeGroups(page, chosen, groups, callback);
    if (chosen !== 'ReworkMode') page.updateBillDatasToDatas(answer);
    if (/HandleFieldFormul|Update(?:MobilContract|ContractBill)DetailFields/.test(script)) runScript(script);
  }
  window.updateProduct?.(page.bill.groups);
  endQuestion(answer);
}

/** New cells of the detail list. Some scripts take them; else the page does. */
function updateCells(page: EditorPage, callback: CallbackRecord): void {
  if (page.scriptTakesCells && isCommand(CELL_UPDATE)) runScript(callback.scripttext);
  else window.dealListview?.(page, callback.newbill?.groups ?? [], callback);
}

/** The lines of some forms are the user's own: a choice changes the other fields only. */
const hasOwnLines = () => Boolean(window.andenginsert || window.meshandle || window.longterminsert);

/** An answer to such a form gets the lines of the form in the place of others, and leaves their group where it is. */
function keepLines(page: EditorPage, { newbill, layouts = [], scripttext }: CallbackRecord): void {
  if (!hasOwnLines() || scripttext?.includes(CELL_UPDATE)) return;
  for (const { field, list, cards } of listsOf(page)) {
    if (!list || !cards.length) continue;
    const group = page.bill.groups?.find(({ fields }) => fields.some((one) => toRaw(one) === toRaw(field)));
    const isNamed = layouts.some(({ dbname }) => dbname === group?.dbname);
    if (group && layouts.length && !isNamed) layouts.push({ dbname: group.dbname, visible: group.visible });
    for (const made of fieldsOf(newbill?.groups)) {
      const { dbname, listview } = made;
      if (dbname !== field.dbname || listview === undefined) continue;
      if (!listview || !areSameLines(list, listview)) made.listview = toRaw(list);
    }
  }
}

/** The cards come first: they are made from the answer's groups, which then become the form's. */
function takeGroups(
  page: EditorPage,
  chosen: string | undefined,
  groups: Group[],
  callback: CallbackRecord,
): void {
  if (chosen === ACCEPTANCE) window.listCallbackListview?.(groups);
  const keepsCards = hasOwnLines() || callback.scripttext?.includes('windows.clearAllDetails');
  if (!keepsCards) takeLines(page, groups, callback);
  window.dealPageData(callback);
  window.productChange?.(page.bill.groups ?? []);
}

/** The answer of a server that doesn't know all entries lacks these. */
function takeLines(page: EditorPage, groups: Group[], callback: CallbackRecord): void {
  if (listsOf(page).some(isToldInPart)) new LinesBefore().update(groups, callback, { hasPiece: false });
  else window.dealListview?.(page, groups, callback);
}

export function endQuestion(answer: PageDocument): void {
  if (!window.listCallbackConfirmData || !window.sysbreakscriptitem_) return;
  window.listCallbackConfirmData = null;
  window.sysbreakscriptitem_ = '';
  window.initListviewData?.(answer);
}

/** The payee of a claim follows its supplier, and has no field of its own then. */
export function takeSupplier(page: EditorPage): Promise<void> | void {
  const group = page.bill.groups?.find(({ dbname }) => dbname === 'PaybackInfo');
  const payee = fieldNamed(group?.fields, 'Payee');
  if (!payee) return undefined;
  payee.visible = payee.nshow = false;
  const event = eventName(payee);
  if (!event) return undefined;
  return tellServer(fieldEvent(event), (answer) => {
    const callback = callbackOf(answer);
    if (callback?.scripttext?.includes(CELL_UPDATE)) updateCells(page, callback);
    else if (callback?.newbill?.groups) mergeChoice(payee, answer, callback);
  });
}

/** A row of the address picker: the form follows the address. */
export interface PickedAddress {
  dbname?: string;
  rows?: Cell[];
}

export function takeAddress(page: EditorPage, { dbname, rows = [] }: PickedAddress): Promise<void> {
  const event = 'OnAddressRefresh';
  const complete = (posted: BillValues) =>
    posted.set('addressRefreshEventbox', rows.join(',')).set('__billid', '').set('__billbackevent', event);
  return tellServer({ ...fieldEvent(event), complete }, (answer) => {
    if (typeof answer !== 'object') return;
    if (dbname === 'ShipAddressID') page.hasShipAddress = true;
    else page.hasAddress = true;
    page.updateBillDatasToDatas(answer);
  });
}

/** Who keeps the goods is chosen once for all rows. */
export function takeKeepers(page: EditorPage, keepers: Cell): void {
  const lists = fieldsOf(page.bill.groups).flatMap(({ listview }) => listview ?? []);
  for (const { headers, rows } of lists) {
    const column = headers.findIndex(({ dbname }) => dbname === KEEPER);
    if (column >= 0) for (const row of (rows ?? []).filter(Boolean)) row[column] = keepers;
  }
  // Cards write into their rows what they hold.
  for (const { details } of listsOf(page).flatMap(({ cards }) => cards)) {
    for (const cell of details) if (cell.dbname === KEEPER) cell.value = keepers as Field['value'];
  }
}

const KEEPER = 'OutkuPerson';

export function takeUser(page: EditorPage, choice: Choice): Promise<void> | void {
  followWarehouse(page, choice);
  const event = eventName(choice);
  if (!event) return undefined;
  const values = choice.dbname === WAREHOUSE ? () => valuesOfAllRows(page) : undefined;
  return tellServer({ ...fieldEvent(event), values }, (answer) => {
    const callback = callbackOf(answer);
    if (callback?.scripttext?.includes(CELL_UPDATE)) updateCells(page, callback);
    const groups = callback?.newbill?.groups;
    if (!groups) return;
    if (page.linesFollowUser || listsOf(page).some(isToldInPart)) takeLines(page, groups, callback);
    mergeChoice(choice, answer, callback);
  });
}

function mergeChoice(choice: unknown, answer: PageDocument | string, callback: CallbackRecord): void {
  keepLines(form(), callback);
  window.dealPageData(callback);
  if (!window.ckCallback) return;
  window.ckCallback(choice, answer);
  runScript(callback.scripttext);
}

/** Some scripts post only the ticked rows; but a warehouse concerns them all. */
function valuesOfAllRows(page: EditorPage): BillValues {
  const ticked = page.selectDi;
  page.selectDi = [...new Set([...ticked, ...page.detailList.keys()])];
  try {
    return Bill.NetVerGetBillCBParams();
  } finally {
    page.selectDi = ticked;
  }
}

/** Asks the server what a change means for the rest of the form, and takes the answer into it. */
import { withParameter } from '@/shell/addresses';
import { clone } from '@/shell/clone';
import { clientFormula } from '@/shell/commands';
import { readCall, readLiteral } from '@/shell/literals';
import type {
  CallbackRecord,
  Field,
  FieldCallback,
  FieldLayout,
  Group,
  PageDocument,
} from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';
import { type MergeRules, type Place, changed, idOrDbname, mergeAnswer } from './answer-merge';
import { fixedDecimals, writtenPlaces } from './numbers';
import { type Question, tellServer } from './questions';

declare global {
  interface PageRoot {
    /** Does at once what an event means for the page. Gives whether the server is asked about it, too. */
    takeEvent?(event: string): boolean;
    /** Takes from an answer what the page wants of it, and gives true when that was all. */
    takesItself?(event: string, callback: CallbackRecord): boolean;
  }
  interface BillMembers {
    /** Runs a field's event: a "client:" formula here, anything else on the server. Pages take more arguments. */
    doFieldCallBack(event: string, ...more: unknown[]): void;
  }
  interface FormHooks {
    /** Takes the whole answer over; nothing of it is applied. */
    checkIsUpdateGruops?(answer: PageDocument): void;
    /** Takes over an answer that changes the layout. */
    radioChange?(answer: PageDocument): void;
    /** May change the new groups of the form, given those that the server made anew. */
    updateBillGroup?(groups: Group[], renewed: Group[]): void;
    /** Called with the form's groups before an answer changes them. */
    productChange?(groups: Group[]): void;
    /** Called, one after the other, when an answer has changed the form. */
    dealHtm?(): void;
    updateProduct?(groups?: Group[]): void;
  }
}

const CLIENT = 'client:';

/** What a change of a field raises; servers give a record or a list of them, of which the first counts. */
export const fieldCallback = ({ callback }: Field): FieldCallback | undefined =>
  Array.isArray(callback) ? callback[0] : callback;

/** The event that a change of a field raises. */
export const eventName = (field: Field): string | undefined => fieldCallback(field)?.procname;

/** Runs a "client:" event: one call of a registered formula, with literal arguments. Anything else does nothing. */
export function runClientFormula(event: string): void {
  const call = readCall(event.split(CLIENT).join(''));
  const formula = call && clientFormula(call.name);
  if (!formula) return;
  let args: unknown[];
  try {
    args = call.args.map(readLiteral);
  } catch {
    return;
  }
  formula(...(args as never[]));
}

export function doFieldCallBack(event: string): void {
  if (window.newApp?.takeEvent?.(event) ?? true) runEvent(event, (answer) => takeAnswer(event, answer));
}

type TakeAnswer = (answer: PageDocument) => void;

/** Runs an event on a page that takes the server's answer in a way of its own. The form isn't saved without it. */
export function runEvent(event: string, take: TakeAnswer): void {
  const isCurrent = windowDocument()?.header.version === 'net';
  if (isCurrent && event.startsWith(CLIENT)) runClientFormula(event);
  else void tellServer(question(event, isCurrent), (answer) => typeof answer === 'object' && take(answer));
}

function question(event: string, isCurrent: boolean): Question {
  const url = currentWindow()?.url ?? '';
  return {
    event,
    url: isCurrent ? url : withParameter(url, '__msgid=sysfieldcallback'),
    command: ['Bill', 'init', 'SYSBillFieldCallBack', event],
    values: () =>
      new Map<string, unknown>([
        ['__billid', windowDocument()?.body.bill?.value],
        ['__billbackevent', event],
        ...Bill.NetVerGetBillCBParams(),
      ]),
    // Scripts take whole fields from an answer.
    asksAgain: window.radioChange || window.updateBillGroup ? undefined : 'never',
  };
}

function takeAnswer(event: string, answer: PageDocument): void {
  const callback = answer.body?.callback ?? {};
  if (callback.scripttext?.includes('ui.approveConfirm')) showNotices(callback.scripttext);
  if (window.checkIsUpdateGruops) return window.checkIsUpdateGruops(answer);
  if (callback.layouts && window.radioChange) return window.radioChange(answer);
  const page = window.newApp;
  if (!page?.bill?.groups) return;

  let groups = mergeAnswer(page.bill.groups, callback, rulesFor(event, callback));
  const keepsForm = page.takesItself?.(event, callback);
  if (callback.newbill?.groups && window.updateBillGroup) {
    // The form's own records stay as they are until the new ones take their place.
    groups = groups.map((group) => ({ ...group, fields: group.fields.map((field) => ({ ...field })) }));
    window.updateBillGroup(groups, clone(callback.newbill.groups));
  }
  if (keepsForm) return;
  window.productChange?.(page.bill.groups);
  page.bill.groups = groups;
  window.dealHtm?.();
  window.updateProduct?.();
}

function showNotices(script: string): void {
  try {
    runServerScript(script);
  } catch (error) {
    console.warn(error);
  }
}

function rulesFor(event: string, { newbill }: CallbackRecord): MergeRules {
  const groups = newbill?.groups ?? [];

  /** What takes the place of a field that the server marks as updated, on the events where something does. */
  function replacement(field: Field, { group, field: at }: Place, renewed?: Field): Field | undefined {
    if (event === 'PdStocktakingTypeChangeEvent') return groups[group]?.fields[at];
    if (event === 'ChooseAuto') return chosenAutomatically(field, groups[0]?.fields[0]);
    return field.dbname === 'reworkGX' || field.dbname === 'ReworkMode' ? renewed : undefined;
  }

  return {
    entryName: idOrDbname,
    group(group, { here }) {
      if (!here) return group;
      return here.deleted ? undefined : changed(group, { visible: here.visible });
    },
    field(field, { here, named, renewed }, place) {
      if (here?.deleted) return undefined;
      if (named?.updated) return replacement(field, place, renewed) ?? changed(field, shown(named));
      if (!here || here.updated) return field;
      const isSame = idOrDbname(here) === idOrDbname(field);
      return changed(field, { ...(isSame && attributes(field, here)), ...shown(here) });
    },
  };
}

const shown = ({ nshow }: FieldLayout) => ({ nshow, visible: nshow });

/** The server chose the first field anew; it keeps the unit that it had. */
function chosenAutomatically({ unit }: Field, renewed?: Field): Field | undefined {
  const value = renewed?.value || renewed?.defvalue || '';
  return renewed && { ...renewed, value, text: value, unit };
}

/** New attributes: a value with the decimals of the field's own kind, other numbers with those of the page. */
function attributes(field: Field, { newattributes }: FieldLayout): Partial<Field> {
  // Pages without decimal places of their own take numbers as the server writes them.
  const numberbit = Number(windowDocument()?.header.numberbit) || undefined;
  const changes: Record<string, unknown> = {};
  for (const { n, v } of newattributes ?? []) {
    if (n === 'value') {
      const places = Number(field.numbit) || writtenPlaces(field);
      changes.value = changes.text = changes.defvalue = written(field, v, numberbit && places);
    } else changes[n] = isFlag(v) ? v : written(field, v, numberbit);
  }
  return changes;
}

/** With decimals, 0 would no longer say no. */
const isFlag = (value: unknown) => /^[01]$/.test(String(value));

function written(field: Field, value: unknown, places: number | undefined): unknown {
  const isNumber = Bill.isSupportFormatNumber(field) && field.uitype !== 'radioboxs';
  if (!isNumber || places === undefined || !/^\d+(?:\.\d+)?$/.test(String(value))) return value;
  return fixedDecimals(Number(value), places);
}

/**
 * Forms show their usual fields first. The server knows the others: it is asked for all fields or for the usual
 * ones, and its answer goes into the form.
 */
import { changed, idOrDbname, type MergeRules, mergeAnswer, namesakes } from '@/document/answer-merge';
import type { BillValues } from '@/document/bill-values';
import { withoutUndoing } from '@/document/entered-since';
import { fieldsOf, linkTitles } from '@/document/form-fields';
import { askServer, type Question } from '@/document/questions';
import { isEmpty } from '@/document/values';
import { postWithoutAsking } from '@/shell/consent';
import type { CallbackRecord, Field, FieldLayout, Group, PageDocument } from '@/shell/page-document';
import { runServerScript } from '@/shell/server-script';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { CompositeField, HtmlControl } from './composite-control';
import { hasValue, optionsOf } from './options';
import type { ScanHtmlControl } from './scan-composite-control';

declare global {
  interface PageRoot {
    /** Addresses have been chosen, so their fields hide. */
    hasAddress?: boolean;
    /** Names the message that sets the toggle back. */
    refreshSetmoreTag?: string;
    /** Takes a whole answer, on the page that reports production by scanning. */
    loadRefreshData1?(answer: PageDocument): void;
  }
}

interface Toggle {
  /** The value that is posted. */
  datum: string;
  /** The server's command on pages of the production, and on others. */
  production: string;
  command: string;
  /** The command is posted as an event, too. */
  isEvent?: boolean;
  /** Only whether a field is visible counts of the answer's layout. */
  isPlain?: boolean;
}

const toggles: Record<string, Toggle | undefined> = {
  setmore: { datum: 'ismore', production: 'ShowMoreFields', command: 'ShowBillMoreFields' },
  setmore2: { datum: 'ismore2', production: 'ShowMoreUIFields2', command: 'ShowBillMoreFields' },
  setmoreBusiness: {
    datum: 'ismore-business',
    production: 'ShowMoreFields',
    command: 'ShowMoreFieldsForBusiness',
    isEvent: true,
    isPlain: true,
  },
};

/** Whether the form shows all fields. The server's markup says it at first. */
export function showsAll({ datas, name }: HtmlControl): boolean {
  if (datas.showsAll !== undefined || name === 'setmoreBusiness') return Boolean(datas.showsAll);
  const markup = new DOMParser().parseFromString(datas.formathtml ?? '', 'text/html');
  return markup.body.firstElementChild?.getAttribute('ismore') === '1';
}

export const pageAddress = () => window.getvirurl(currentWindow()?.url || windowDocument()?.url || '');

export function ask(url: string, values: BillValues, command: string): Promise<PageDocument> {
  return postWithoutAsking(url, window.getParams(values, 'bill', 'init', 'SYSBillFieldCallBack', command));
}

export async function toggleMore(control: HtmlControl): Promise<void> {
  const toggle = toggles[control.name];
  if (!toggle) return;
  const isWanted = !showsAll(control);
  const url = pageAddress();
  const isProduction = /\/produce(?:V2)?\//.test(url);
  const command = isProduction ? toggle.production : toggle.command;
  const question: Question = {
    event: command,
    url,
    command: ['bill', 'init', 'SYSBillFieldCallBack', command],
    complete(posted) {
      posted.set(toggle.datum, Number(isWanted));
      if (toggle.isEvent && !isProduction) posted.set('__billbackevent', command);
    },
    // The answer holds the fields as they were posted.
    news: newsOf,
  };
  await askServer(question, (answer) => {
    if (typeof answer !== 'object') return;
    takeFields(newsOf(answer), toggle);
    const name = idOrDbname(control.datas);
    for (const field of fieldsOf(window.newApp?.bill?.groups)) {
      if (idOrDbname(field) === name) (field as CompositeField).showsAll = isWanted;
    }
  });
}

const newsOf = ({ body }: PageDocument): CallbackRecord => body?.callback ?? { newbill: body?.bill };

function takeFields(answer: CallbackRecord, { isPlain }: Toggle): void {
  const bill = window.newApp?.bill;
  if (!bill?.groups) return;
  const renewed = namesakes(fieldsOf(answer.newbill?.groups));
  bill.groups = mergeAnswer(bill.groups, answer, {
    group: showGroup,
    field(field, { here }) {
      const anew = renewed(field);
      // The rows of a list belong to its cards, which stay.
      const isNew = anew && !anew.listview;
      const taken = isNew ? prepared(anew) : here ? changed(field, shown(field, here, isPlain)) : field;
      const isSame = !isPlain && here && idOrDbname(here) === idOrDbname(taken);
      return isSame ? changed(taken, attributes(here)) : taken;
    },
  });
}

const showGroup: MergeRules['group'] = (group, { here }) =>
  here?.visible === undefined ? group : changed(group, { visible: here.visible });

function shown({ dbname }: Field, { nshow }: FieldLayout, isPlain?: boolean): Partial<Field> {
  if (isPlain) return { visible: nshow };
  const isChosen = dbname === 'addressID' && window.newApp?.hasAddress;
  return { nshow, visible: isChosen ? false : nshow };
}

function attributes({ newattributes }: FieldLayout): Partial<Field> {
  const changes: Record<string, unknown> = {};
  for (const { n, v } of newattributes ?? []) changes[n] = v;
  return changes;
}

/** A field as the server sends it anew, with its text in step with its value. */
function prepared(field: Field): Field {
  const children = field.children?.map((child) =>
    ['selectbox', 'linkbox'].includes(child.uitype ?? '') ? { ...child, ...content(child) } : child,
  );
  return { ...field, ...content(field), ...(children && { children }) };
}

function content(field: Field): Pick<Field, 'text' | 'value'> {
  const { uitype, value, defvalue, text } = field;
  if (uitype === 'selectbox') {
    const chosen = optionsOf(field).find((option) => hasValue(option, defvalue));
    return chosen ? { text: chosen.n, value: chosen.v } : { text, value };
  }
  if (uitype === 'linkbox') {
    return { text: linkTitles(field), value: defvalue ?? value ?? '' };
  }
  const held = uitype === 'textlabel' && isEmpty(value) ? (defvalue ?? '') : value;
  return { text: held, value: held };
}

/** On the page that reports production by scanning, the form shows all fields from then on. */
export async function showAll({ emit }: ScanHtmlControl): Promise<void> {
  emit('setmore', 1);
  const url = pageAddress();
  const command = url.includes('/produceV2/') ? 'ShowMoreUIFields' : 'ShowBillMoreFields';
  const values = Bill.NetVerGetBillCBParams();
  const answer = await ask(url, new Map(values).set('ismore', 1), command);
  // A script that came alone has run by now.
  if (typeof answer !== 'object') return;
  const page = window.newApp;
  const given = answer.body?.callback;
  const callback = given && withoutUndoing(given, values);
  if (callback) answer.body.callback = callback;
  page?.loadRefreshData1?.(answer);
  if (callback?.scripttext) runServerScript(callback.scripttext);
  if (page?.bill?.groups && callback) page.bill.groups = withLayout(page.bill.groups, callback);
}

const withLayout = (groups: Group[], answer: CallbackRecord) =>
  mergeAnswer(groups, answer, {
    group: showGroup,
    field: (field, { here }) => (here ? changed(field, { visible: here.nshow }) : field),
  });

/** Pages may set the toggle back. They reach the composite field that was made last. */
export function listenForReset({ datas }: HtmlControl): void {
  const page = window.newApp;
  if (!page) return;
  page.refreshSetmoreTag = String(Math.random());
  app.addMessageEvent(`refreshSetmore${page.refreshSetmoreTag}`, () => (datas.showsAll = false));
}

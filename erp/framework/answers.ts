import type {
  BillRecord,
  CallbackRecord,
  DocumentBody,
  DocumentHeader,
  Field,
  FieldLayout,
  Group,
  MessageRecord,
  PageDocument,
  ToolButton,
} from '../../src/shell/page-document.ts';
import type { PageRequest, Question } from './page.ts';

export const places = { number: 2, money: 2, rate: 4 };

/** What the phone keeps of them, for pages whose documents don't tell. */
export const placeSettings = {
  'body.sys.info': JSON.stringify({
    floatbit: places.number,
    moneybit: places.money,
    disbit: 2,
    hlbit: places.rate,
    ratebit: 2,
    commpricebit: 2,
    salespricebit: 2,
    storepricebit: 2,
    financepricebit: 2,
  }),
};

const header = ({ path, session }: PageRequest): DocumentHeader => ({
  status: 0,
  message: '',
  version: 'net',
  session: session.id,
  virpath: '../'.repeat(path.split('/').length - 1),
  numberbit: places.number,
  moneybit: places.money,
  discountbit: 2,
  hlbit: places.rate,
  ratebit: 2,
  pricebit: { comm: 2, sale: 2, store: 2, finance: 2 },
});

/**
 * A link to a page below the application's root, for documents that are shown in folders of several depths: with more
 * steps up than there are folders, the client begins at the root.
 */
export const fromRoot = (path: string): string => '../'.repeat(8) + path;

export const answer = (request: PageRequest, body: DocumentBody, scripttext?: string): PageDocument => ({
  header: header(request),
  body,
  scripttext,
});

export interface Form extends BillRecord {
  title: string;
  groups: Group[];
  tools?: ToolButton[];
  /** A script that a scan overlay runs when it opens. */
  script?: string;
}

/** The button that saves a form. */
export const saveButton = (title = '保存'): ToolButton => ({
  dbname: 'bill.dosave',
  cmdkey: 'bill.dosave',
  title,
});

/** A form. */
export const form = (request: PageRequest, { title, script, ...bill }: Form): PageDocument =>
  answer(
    request,
    { model: 'bill', action: 'init', bill: { id: '', caption: title, ui: { title }, ...bill } },
    script,
  );

/** A short text; it counts as an error unless it speaks of success. */
export const message = (request: PageRequest, text: string, more: MessageRecord = {}): PageDocument =>
  answer(request, { model: 'message', message: { text, ...more } });

export const callback = (request: PageRequest, callback: CallbackRecord): PageDocument =>
  answer(request, { callback });

/** Commands for the client to carry out. */
export const run = (request: PageRequest, ...commands: string[]): PageDocument =>
  callback(request, { scripttext: commands.join(';') });

/** Writes one command; texts, numbers, lists and records may be its arguments. */
export const call = (command: string, ...args: unknown[]): string =>
  `${command}(${args.map((arg) => JSON.stringify(arg)).join(',')})`;

/** Writes a command whose values are declared first, and named in the call. */
export function callWith(command: string, ...values: (object | string)[]): string {
  const names = values.map((_, index) => `__js_v_vr${index + 1}`);
  const declarations = values.map((value, index) => `var ${names[index]}=${JSON.stringify(value)}`);
  return [...declarations, `${command}(${names.join(',')})`].join(';;');
}

/** Asks a manager for the decision about a record. The client posts it to the same page: 1 to agree, 2 to refuse. */
export const askForDecision = (request: PageRequest, more: Field[] = []): PageDocument =>
  answer(request, {
    model: 'panel',
    panel: {
      caption: '审批结果',
      groups: [{ fields: [...more, decision] }],
      tools: [
        { caption: '取消' },
        { caption: '确定', url: request.address(`${request.path}?${request.query}`) },
      ],
    },
  });

const decision: Field = {
  id: 'result',
  dbname: 'result',
  title: '审批结果',
  uitype: 'radioboxs',
  source: {
    options: [
      { n: '同意', v: 1 },
      { n: '退回', v: 2 },
    ],
  },
};

/** A sheet over the form; the client posts the form again with its fields. */
export const sheet = (request: PageRequest, title: string, group: Group): PageDocument =>
  callback(request, {
    newbill: { layers: [{ title, groups: [group], commandbuttons: [saveButton('提交审批')] }] },
  });

/** Says that something was saved, refreshes the pages below and closes this one. */
export const done = (request: PageRequest, text: string): PageDocument =>
  run(request, call('ui.toast', text), call('app.RefreshPage'), call('ui.close'));

/** Tells that someone else changed the record; the client closes the page when the user has read it. */
export const changedElsewhere = (request: PageRequest): PageDocument =>
  run(request, call('app.uiConfirm', '该单据已被他人修改，请重新打开后再操作'));

export const question = ({ sign, message }: Question): string =>
  `<ajaxscript>var breakcallbacksign='${sign}';var result=(window.confirm(${JSON.stringify(message)})?1:0);` +
  `ajax.sendback(breakcallbacksign,result);</ajaxscript>`;

/**
 * What a change means for the rest of a form: its layout, and the named fields as they are now. Details stay
 * out, so that lines which the user is typing into are left alone.
 */
export function changes(groups: Group[], names: string[]): CallbackRecord {
  const changed = ({ dbname = '' }: Field) => names.includes(dbname);
  const layout = (field: Field): FieldLayout => ({
    dbname: field.dbname,
    nshow: field.nshow,
    ...(changed(field) && {
      updated: true,
      newattributes: [
        { n: 'value', v: field.value },
        ...(field.source ? [{ n: 'source', v: field.source }] : []),
      ],
    }),
  });
  return {
    layouts: groups.map(({ dbname, visible, fields }) => ({ dbname, visible, fields: fields.map(layout) })),
    newbill: {
      groups: groups
        .map((group) => ({ ...group, fields: group.fields.filter(changed) }))
        .filter(({ fields }) => fields.length),
    },
  };
}

/** Which component shows a field: a table for each place, of which the editor and other pages have their own. */
import type { Field } from '@/shell/page-document';

/** Kinds of fields, and the global names of their components. A kind that isn't here shows nothing. */
export type FieldKinds = Record<string, string | undefined>;

/** Reads a table from each component to the kinds that it serves. */
export function kindsOf(components: Record<string, string[]>): FieldKinds {
  const kinds: FieldKinds = {};
  for (const component of Object.keys(components)) {
    for (const kind of components[component]!) kinds[kind] = component;
  }
  return kinds;
}

/** For pages that show fewer. */
export function kindsWithout(kinds: FieldKinds, ...left: string[]): FieldKinds {
  const others = { ...kinds };
  for (const kind of left) delete others[kind];
  return others;
}

const everywhere = kindsOf({
  'input-text': ['text', 'textbox', 'editor', 'source'],
  'hidden-box': ['hiddenbox'],
  'num-box': ['numberbox', 'numbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'radio-group': ['radioboxs', 'radio', 'radiolink'],
  'link-box': ['linkbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'date-range-box': ['rangefield'],
  'input-textarea': ['textarea'],
  'html-field': ['htmlfield'],
  'bill-field-editor': ['editorbox', 'webbox'],
  'input-file': ['uploadbox'],
});

/** On forms. */
export const formKinds: FieldKinds = {
  ...everywhere,
  ...kindsOf({
    'num-box': ['number', 'ratebitbox'],
    'money-box': ['money', 'discntbitbox'],
    'select-box': ['selectlink'],
    'link-box': ['bill.action.repairSlChange'],
    'email-text': ['emailtext'],
    'null-space': ['nullspace'],
    'none-box': ['none'],
  }),
};

/** In the dialog that asks for a few fields, and inside composite fields. */
export const dialogKinds: FieldKinds = { ...formKinds, ScanfButtonBG: 'detail-buttons' };

/** In the sheet that follows a save, and in the bar at the foot of a bill. */
export const sheetKinds: FieldKinds = { ...everywhere, nullspace: 'input-text' };

/** Inside the composite fields of the page that reports production by scanning. */
export const scanKinds: FieldKinds = {
  ...everywhere,
  ...kindsOf({
    'input-text': ['nullspace'],
    'date-gongxu-box': ['datebox'],
    'detail-buttons': ['ScanfButtonBG'],
  }),
  htmlfield: undefined,
};

/** The kind that the server names. */
export const namedKind = ({ uitype, type = '' }: Field): string => uitype || type;

/** The kind of a field on most pages: a time has one of its own, whatever the field is drawn as elsewhere. */
export const kindOf = ({ dbtype, type, uitype = '' }: Field): string =>
  dbtype === 'datetime' && type !== 'hidden' ? 'datetime' : uitype;

/** Which component shows a field. */
import type { Field } from '@/shell/page-document';

/** Kinds of fields, and the global names of their components. A kind that isn't here shows nothing. */
export type FieldKinds = Record<string, string | undefined>;

/** The kinds that each component serves. */
const components: Record<string, string[]> = {
  'input-text': [
    'text',
    'textbox',
    'autosnbox',
    'editor',
    'phonetext',
    'serialnumberbox',
    'textlabel',
    'bill.action.setpym({@pym})',
    'bill.action.setpym({@@personpym})',
    'bill.action.searchaddress({@address},3,0,0)',
    'bill.action.searchaddress({@address},3,{@lng},{@lat})',
    'bill.action.setlink({@url})',
  ],
  'hidden-box': ['hiddenbox'],
  'num-box': ['numberbox', 'numbox', 'numeric', 'number', 'ratebitbox'],
  'change-num': ['changenum'],
  'tree-box': ['treebox', 'linkagebox'],
  'money-box': ['moneybox', 'money', 'discntbitbox'],
  'int-box': ['intbox'],
  'select-box': ['selectbox', 'select', 'selectlink'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'link-box': [
    'linkbox',
    'source',
    'bill.action.repairSlChange',
    'bill.action.settitle({@cateid},{@title},B{@htid},B{@company})',
  ],
  'email-text': ['emailtext'],
  'date-box': ['date', 'datetime', 'datebox', 'datetimebox', 'bill.action.setage({@age})'],
  'date-range-box': ['rangefield'],
  'html-field': ['htmlfield'],
  'null-space': ['nullspace'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio', 'radiolink'],
  'bill-field-editor': ['editorbox', 'webbox'],
  'input-file': ['uploadbox'],
  'image-file': ['picturebox'],
  'none-box': ['none', 'lvwindexcol'],
  'carousel-box': ['carouselbox'],
  'sign-board': ['sign'],
  // By the name of the field: the buttons above a detail list.
  'detail-buttons': ['ScanfButtonBG', 'ScanfButtonHtml', 'ScanfButtonCL', 'ScanfButtonSB', 'Buttons'],
};

export const editorKinds: FieldKinds = {};
for (const component of Object.keys(components)) {
  for (const kind of components[component]!) editorKinds[kind] = component;
}

/** The kind of a field of the form. */
export const fieldKind = (field: Field) => cellKind(field) || field.type || '';

/** The kind of a field in a detail card. */
export const cellKind = ({ dbtype, type, uitype }: Field) =>
  dbtype === 'datetime' && type !== 'hidden' ? 'datetime' : (uitype ?? '');

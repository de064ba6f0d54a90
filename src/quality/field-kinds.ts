/** The kinds of fields that inspections have. */
import { type FieldKinds, kindsOf } from '@/fields/field-kinds';

/** On the page with which an inspection begins. */
export const headKinds: FieldKinds = kindsOf({
  'input-text': ['text', 'textbox', 'source', 'webbox', 'editor'],
  'num-box': ['numberbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'html-field': ['htmlfield'],
  'null-space': ['nullspace'],
  'link-box': ['linkbox'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio'],
  'bill-field-editor': ['editorbox'],
  'input-file': ['uploadbox'],
});

/** Where quantities follow each other. */
export const resultKinds: FieldKinds = {
  ...headKinds,
  ...kindsOf({ 'input-text-number': ['numberbox', 'ratebitbox'] }),
};

/** Where serial numbers are put together, too. */
export const splitKinds: FieldKinds = { ...resultKinds, linkboxdata: 'link-box-data' };

/** Where each inspection of a product has a card. */
export const cardKinds: FieldKinds = {
  ...splitKinds,
  ...kindsOf({
    'hidden-box': ['hiddenbox'],
    'num-box': ['numbox'],
    'select-box': ['selectlink'],
    'email-text': ['emailtext'],
    'date-range-box': ['rangefield'],
    'radio-group': ['radiolink'],
    'bill-field-editor': ['webbox'],
    'detail-buttons': ['ScanfButtonBG'],
  }),
};

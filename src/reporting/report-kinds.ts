import { type FieldKinds, kindsOf } from '@/fields/field-kinds';

const ofReports = {
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-gongxu-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'link-box': ['linkbox'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio'],
  'bill-field-editor': ['editorbox'],
};

/** Which component shows a field of a report that is scanned. */
export const reportKinds: FieldKinds = kindsOf({
  ...ofReports,
  'input-text': ['text', 'textbox', 'source', 'webbox', 'editor', 'nullspace'],
  'num-box': ['numberbox'],
  'tree-box': ['linkagebox'],
  'scan-html-field': ['htmlfield'],
  'html-field': ['htmlfield1'],
  'image-file': ['picturebox'],
  'input-file': ['uploadbox'],
});

/** The same on the cards of processes. */
export const processKinds: FieldKinds = kindsOf({
  ...ofReports,
  'input-text': ['text', 'textbox', 'source', 'htmlfield', 'webbox', 'editor', 'nullspace'],
  'num-gongxu-box': ['numberbox'],
  'none-gongxu-box': ['none'],
});

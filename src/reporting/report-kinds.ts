import { type FieldKinds, kindsOf } from '@/fields/field-kinds';

/** Which component shows a field of a report that is scanned. */
export const reportKinds: FieldKinds = kindsOf({
  'input-text': ['text', 'textbox', 'source', 'webbox', 'editor', 'nullspace'],
  'num-box': ['numberbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'tree-box': ['linkagebox'],
  'select-gongxu-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'scan-html-field': ['htmlfield'],
  'html-field': ['htmlfield1'],
  'image-file': ['picturebox'],
  'link-box': ['linkbox'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio'],
  'bill-field-editor': ['editorbox'],
  'input-file': ['uploadbox'],
});

/** On the cards of processes. */
export const processKinds: FieldKinds = kindsOf({
  'input-text': ['text', 'textbox', 'source', 'htmlfield', 'webbox', 'editor', 'nullspace'],
  'num-gongxu-box': ['numberbox'],
  'money-box': ['moneybox'],
  'int-box': ['intbox'],
  'select-gongxu-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'date-box': ['date', 'datetime', 'datebox'],
  'link-box': ['linkbox'],
  'input-textarea': ['textarea'],
  'radio-group': ['radioboxs', 'radio'],
  'bill-field-editor': ['editorbox'],
  'none-gongxu-box': ['none'],
});

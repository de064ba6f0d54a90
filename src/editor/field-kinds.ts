/** Which component shows a field of the form. */
import { type FieldKinds, kindOf, kindsOf } from '@/frame/field-kinds';
import type { Field } from '@/shell/page-document';

export const editorKinds: FieldKinds = kindsOf({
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
});

export const fieldKind = (field: Field) => kindOf(field) || field.type || '';

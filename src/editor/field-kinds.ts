/** Which component shows a field of the form. */
import { type FieldKinds, formKinds, kindOf, kindsOf } from '@/fields/field-kinds';
import type { Field } from '@/shell/page-document';

export const editorKinds: FieldKinds = {
  ...formKinds,
  ...kindsOf({
    'input-text': [
      'autosnbox',
      'phonetext',
      'serialnumberbox',
      'textlabel',
      'bill.action.setpym({@pym})',
      'bill.action.setpym({@@personpym})',
      'bill.action.searchaddress({@address},3,0,0)',
      'bill.action.searchaddress({@address},3,{@lng},{@lat})',
      'bill.action.setlink({@url})',
    ],
    'num-box': ['numeric'],
    'change-num': ['changenum'],
    'tree-box': ['treebox', 'linkagebox'],
    'link-box': ['source', 'bill.action.settitle({@cateid},{@title},B{@htid},B{@company})'],
    'date-box': ['datetimebox', 'bill.action.setage({@age})'],
    'image-file': ['picturebox'],
    'none-box': ['lvwindexcol'],
    'carousel-box': ['carouselbox'],
    'sign-board': ['sign'],
    // By the name of the field: the buttons above a detail list.
    'detail-buttons': ['ScanfButtonBG', 'ScanfButtonHtml', 'ScanfButtonCL', 'ScanfButtonSB', 'Buttons'],
  }),
};

export const fieldKind = (field: Field) => kindOf(field) || field.type || '';

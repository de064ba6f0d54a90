/** The many kinds of text that one component shows. */
import { isEmpty, isSet } from '@/document/values';
import { t } from '@/shell/language';
import type { Field, Flag } from '@/shell/page-document';
import type { Keypad } from './input-control';
import { offersScan } from './scan-action';
import { chooseSerialNumbers, enterSurplus } from './serial-numbers';
import {
  chooseAddress,
  chooseContact,
  fillPinyin,
  openSubject,
  scanExpressOrder,
  scanPackage,
  type SideAction,
  type TextAction,
} from './text-actions';

export interface TextRecord extends Field {
  /** What is left of the budget, beside the label of the amount claimed. */
  remBudget?: string;
  /** The amount is only shown. */
  onlyread?: Flag;
  /** The subject of a purchase leads to the document at this address. */
  canjump?: Flag;
  jumpurl?: string;
  /** Where a chosen address lies. */
  lat?: string;
  lng?: string;
}

/** What a text field holds decides how it is shown and typed. */
export interface TextKind {
  fits(field: TextRecord): boolean;
  holds: 'text' | 'number' | 'phone' | 'code';
  keypad?: Keypad;
  placeholder?: string;
  /** Where the unit of a number stands. */
  unit?: 'always' | 'beside the input';
  /** A button beside the input. */
  button?: SideAction;
  /** What a tap does on a text that can't be typed. */
  opens?: TextAction;
  /** The tap leads to another document, also where the text can't be changed. */
  leadsOn?: true;
  /** When nothing can be entered; otherwise that is up to how the field is displayed. */
  isClosed?: (field: TextRecord) => boolean;
  /** What follows from each key. */
  follows?: TextAction;
}

export const isShownOnly = ({ display = '' }: TextRecord) => ['readonly', 'disedit'].includes(display);

const offers = ({ autocomplete, display }: TextRecord) =>
  isSet(autocomplete?.barico) && display !== 'readonly';

/** The first that fits counts; a field that none fits holds plain text. */
const kinds: TextKind[] = [
  {
    fits: ({ dbname, id }) => dbname === 'address' || dbname === 'Address' || id === 'address',
    holds: 'text',
    placeholder: '选择或输入地址',
    button: { title: '选择地址', icon: 'location-o', run: chooseAddress },
  },
  {
    fits: ({ dbname, canjump }) => dbname === 'CaigouTitle' && isSet(canjump),
    holds: 'text',
    opens: openSubject,
    leadsOn: true,
  },
  {
    fits: ({ title, uitype }) => title === t('姓名') || uitype === 'bill.action.setpym({@pym})',
    holds: 'text',
    follows: fillPinyin,
  },
  {
    fits: ({ dbname }) => dbname === 'Receiver' || dbname === 'Shipper',
    holds: 'text',
    placeholder: '选择或输入收货人',
    button: { title: '选择联系人', icon: 'contact-o', run: chooseContact },
  },
  {
    fits: (field) => /^[xX]lh$/.test(field.dbname ?? '') && offers(field),
    holds: 'text',
    placeholder: '请选择序列号',
    opens: chooseSerialNumbers,
    // What can't be typed can still be chosen.
    isClosed: () => false,
  },
  {
    fits: ({ dbname = '', uitype, display }) =>
      uitype === 'serialnumberbox' && ['pyxlh', 'kcxlh', 'xlh'].includes(dbname) && display !== 'readonly',
    holds: 'text',
    placeholder: '请选择序列号',
    opens: enterSurplus,
    isClosed: (field) => isShownOnly(field) || (Boolean(window.newApp?.isCountPlan) && isEmpty(field.value)),
  },
  {
    fits: ({ dbtype }) => dbtype === 'money',
    holds: 'number',
    keypad: 'decimal',
    unit: 'always',
    isClosed: (field) => isShownOnly(field) || isSet(field.onlyread),
  },
  { fits: ({ dbtype }) => dbtype === 'number', holds: 'number', keypad: 'decimal', unit: 'beside the input' },
  { fits: ({ dbtype }) => dbtype === 'int', holds: 'number', keypad: 'tel', unit: 'always' },
  {
    fits: ({ dbtype, dbname, id = '', uitype = '' }) =>
      dbtype === 'phone' ||
      dbtype === 'mobile' ||
      /mobile|phone/.test(id) ||
      uitype.includes('phone') ||
      dbname === 'fax',
    holds: 'phone',
    keypad: 'tel',
  },
  { fits: ({ dbtype }) => dbtype === 'email', holds: 'code', keypad: 'email' },
  {
    fits: ({ dbtype, dbname }) => ['zip', 'qq'].some((kind) => kind === dbtype || kind === dbname),
    holds: 'code',
    keypad: 'tel',
  },
  { fits: ({ dbname, id }) => dbname === 'url' || id === 'url', holds: 'code', keypad: 'url' },
];

export const plainText: TextKind = { fits: () => true, holds: 'text' };

export const textKind = (field: TextRecord): TextKind => kinds.find(({ fits }) => fits(field)) ?? plainText;

/** Plain texts whose unit holds the markup of a scan button. */
export function scanOf({ dbname, unit }: TextRecord): SideAction | undefined {
  const isExpressOrder = unit?.includes('getIntoExpressOrderScanfPage');
  const run = isExpressOrder ? scanExpressOrder : dbname === 'PackCode' && offersScan(unit) && scanPackage;
  return run ? { title: '扫一扫', icon: 'scan', run } : undefined;
}

/** The many kinds of text that one component shows. */
import type { Field, Flag } from '@/shell/page-document';
import type { Keypad } from './input-control';

export interface TextRecord extends Field {
  /** What is left of the budget, beside the label of the amount claimed. */
  remBudget?: string;
  /** The amount is only shown. */
  onlyread?: Flag;
}

/** What a text field holds decides how it is shown and typed. */
export interface TextKind {
  fits(field: TextRecord): boolean;
  holds: 'text' | 'number' | 'phone' | 'code';
  keypad?: Keypad;
  placeholder?: string;
  /** Where the unit of a number stands. */
  unit?: 'always' | 'beside the input';
}

/** The first that fits counts; a field that none fits holds plain text. */
const kinds: TextKind[] = [
  {
    fits: ({ dbname, id }) => dbname === 'address' || dbname === 'Address' || id === 'address',
    holds: 'text',
    placeholder: '选择或输入地址',
  },
  {
    fits: ({ dbname }) => dbname === 'Receiver' || dbname === 'Shipper',
    holds: 'text',
    placeholder: '选择或输入收货人',
  },
  { fits: ({ dbtype }) => dbtype === 'money', holds: 'number', keypad: 'decimal', unit: 'always' },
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

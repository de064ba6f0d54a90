/**
 * Decimal places, rounding and the writing of numbers.
 *
 * Three roundings live side by side, and the server expects each where it is used: half up (`FormatNumber`),
 * half to even (`FormatRound`) and fixed decimals. They differ in the last digit of some numbers.
 */
import { Big } from 'big.js';
import { parseJson } from '@/shell/json';
import { stored } from '@/shell/native';
import type { DocumentHeader, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { isEmpty } from './values';

export type NumberKind =
  | 'number'
  | 'money'
  | 'zk'
  | 'hl'
  | 'ratebit'
  | 'commprice'
  | 'salesprice'
  | 'storeprice'
  | 'financeprice'
  | 'zero';

/** The page's decimal places. A kind that neither document nor settings name is missing. */
export type DecimalPlaces = Partial<Record<NumberKind, number>> & {
  default?: { number: 2; money: 2; zk: 2; hl: 2 };
};

type Numeric = number | string | null | undefined;

declare global {
  interface BillMembers {
    dot: DecimalPlaces;
    /**
     * Half up, with exactly `places` decimals. With 0 places the decimals are cut off and the result is a
     * number. A text that is no number comes back.
     */
    FormatNumber(value: Numeric, places: number | string): string | number;
    /** Half to even, with exactly `places` decimals; a number when there are none. */
    FormatRound(value: Numeric, places: number | string): string | number;
    /** The count of a value's decimals. */
    getDotNum(value: Numeric): number;
    /** Whether the field's value has more decimals than its kind allows; says so in a toast. */
    isOutOfDot(field: Field): boolean;
    /** The text with the places of the field's kind. */
    FormatDecimalStr(field: Field, text: Numeric): string;
    isSupportFormatNumber(field: Field): boolean;
    /** Whether the field's type details name its own places. */
    isSupportFormatNumberForTypejson(field: Field): boolean;
  }
  interface AppMembers {
    /** Half up, with at least `places` decimals; empty for what is no number. */
    NumberToFixed(value: Numeric, places: number | string, asNumber?: boolean): string | number;
  }
}

/** The shortest text of a number, without an exponent. */
export function decimalText(value: number): string {
  const text = String(value);
  return text.includes('e') ? new Big(text).toFixed() : text;
}

/** A result without the noise of binary fractions in its last digits: 0.30000000000000004 is 0.3. */
export const withoutNoise = (value: number): number => Number(value.toPrecision(15));

/**
 * The number with exactly `places` decimals, nearest to its exact binary value, halves away from zero: 1.125
 * gives 1.13, but 1.005, which is stored just below the half, gives 1.00.
 */
export function fixedDecimals(value: number, places = 0): string {
  return value.toFixed(places).replace(/^-(?=[0.]+$)/, '');
}

/** Rounds at a decimal place. A number too long to have further decimals stays as it is. */
function roundAt(value: number, places: number, round: (scaled: number) => number): number {
  const unit = Number(`1e${places}`);
  const scaled = value * unit;
  // Adding 0 turns a negative zero into the plain one.
  return Math.abs(scaled) < Number.MAX_SAFE_INTEGER ? round(scaled) / unit + 0 : value;
}

function halfToEven(scaled: number): number {
  // Twelve decimals are enough to drop the noise of the binary product: 101.49999999999999 is 101.5.
  const value = Number(scaled.toFixed(12));
  const whole = Math.floor(value);
  const isTie = Math.abs(value - whole - 0.5) < 1e-8;
  return isTie ? whole + Math.abs(whole % 2) : Math.round(value);
}

/** A number with a comma at each thousand. */
export function withThousands(value: number | string): string {
  const [whole = '', ...decimals] = String(value).split('.');
  return [whole.replace(/\B(?=(?:\d{3})+$)/g, ','), ...decimals].join('.');
}

/** The number that a text with a comma at each thousand stands for. Anything else stays: "1,5" is no number. */
export const withoutThousands = <Value>(value: Value): Value | string =>
  typeof value === 'string' && /^[-+]?\d{1,3}(?:,\d{3})+(?:\.\d*)?$/.test(value)
    ? value.replace(/[+,]/g, '')
    : value;

function padded(value: number, places: number): string {
  const [whole, decimals = ''] = decimalText(value).split('.');
  return places || decimals ? `${whole}.${decimals.padEnd(places, '0')}` : whole!;
}

const withoutSeparators = (value: Numeric) => String(value ?? '').replace(/,/g, '');

/** Reads a number, also one with thousands separators. Nothing reads as 0. */
export const readNumber = (value: Numeric) => Number(withoutSeparators(value));

/** Reads the number that a text begins with. */
export const leadingNumber = (text: Numeric) =>
  typeof text === 'number' ? text : parseFloat(withoutSeparators(text) || '0');

interface TypeDetails {
  numbit?: number | string;
  applytype?: string;
}

const typeDetails = (field: Field) => parseJson<TypeDetails>(field.typejson) ?? {};

/** How a field's values are written, by its component and by the kind of its value, which goes first. */
const writtenAs: Record<'uitype' | 'dbtype', Record<string, NumberKind | undefined>> = {
  uitype: {
    numberbox: 'number',
    number: 'number',
    fmoneybox: 'money',
    moneybox: 'money',
    ratebitbox: 'ratebit',
    intbox: 'zero',
    discntbitbox: 'zk',
  },
  dbtype: {
    float: 'number',
    number: 'number',
    numeric: 'number',
    money: 'money',
    commprice: 'commprice',
    salesprice: 'salesprice',
    storeprice: 'storeprice',
    financeprice: 'financeprice',
  },
};

/** The prices among the amounts, which bring their own places. */
const ownPlaces = ['commprice', 'commtotal', 'storeprice'];

const writtenKind = ({ dbtype = '', uitype = '' }: Field) =>
  writtenAs.dbtype[dbtype] ?? writtenAs.uitype[uitype];

/** The decimals with which a field's values are written; nothing when its kind has no places. */
export function writtenPlaces(field: Field): number | undefined {
  const kind = writtenKind(field);
  const { applytype = '', numbit } = typeDetails(field);
  if (kind === 'money' && ownPlaces.includes(applytype)) return Number(numbit) || 0;
  return kind && Bill.dot[kind];
}

/** The decimals of an amount: those that the details of its type name, or else its own. */
export function amountPlaces(field: Field): number {
  const { numbit } = typeDetails(field);
  return Number(isEmpty(numbit) ? field.numbit || 2 : numbit);
}

/** A value as a field writes it: a number with the decimals of its kind. Nothing is written as 0. */
export const writtenValue = <Value>(field: Field, value: Value): Value | string =>
  Bill.isSupportFormatNumber(field) ? Bill.FormatDecimalStr(field, value as Numeric) : value;

/** Of which price an amount is, by the type that its details name. */
const amountsOf: Record<string, NumberKind | undefined> = {
  commtotal: 'commprice',
  commprice: 'commprice',
  salesprice: 'salesprice',
  storeprice: 'storeprice',
  financeprice: 'financeprice',
};

/** The decimals with which a value is shown to readers; nothing when its kind has no places. */
export function shownPlaces(field: Field): number | undefined {
  const kind = writtenKind(field);
  const places = kind && Bill.dot[kind];
  if (places === undefined || field.uitype !== 'moneybox') return places;
  const { applytype = '', numbit } = typeDetails(field);
  if (applytype === 'commtotal' && Number(numbit)) return Number(numbit);
  const price = amountsOf[applytype];
  return (price && Bill.dot[price]) ?? places;
}

/** How a typed value is checked. Any other kind may have two decimals. */
const checkedAs: Record<string, NumberKind | undefined> = {
  number: 'number',
  numberbox: 'number',
  numeric: 'number',
  int: 'number',
  changenum: 'number',
  zk: 'zk',
  money: 'money',
  ratebit: 'ratebit',
  ratebitbox: 'ratebit',
  percent: 'ratebit',
  commprice: 'commprice',
  salesprice: 'salesprice',
  storeprice: 'storeprice',
  financeprice: 'financeprice',
};

/** The decimals that a field allows; nothing when its kind has no places. */
function allowedPlaces(field: Field): number | undefined {
  const { uitype = '', dbtype } = field;
  const kind = dbtype === 'none' ? uitype : dbtype || uitype;
  const own = Number(typeDetails(field).numbit);
  if (own) return own;
  if (kind === 'zero') return 0;
  const isRate = kind === 'changenum' && uitype === 'ratebitbox';
  const checked = isRate ? 'ratebit' : checkedAs[kind];
  return Number(field.numbit) || (checked ? Bill.dot[checked] : Bill.dot.default?.money);
}

export const numberMembers = {
  dot: {},

  FormatNumber(value, count) {
    const places = Number(count);
    const number = places ? readNumber(value) : Math.trunc(leadingNumber(value)) + 0;
    if (Number.isNaN(number)) return String(value).replace(',', '');
    return places ? padded(roundAt(number, places, Math.round), places) : number;
  },

  FormatRound(value, count) {
    const places = Number(count);
    const number = readNumber(value);
    if (Number.isNaN(number)) return places ? '0' : NaN;
    const rounded = roundAt(number, places, halfToEven);
    return places ? padded(rounded, places) : rounded;
  },

  getDotNum(value) {
    const text = typeof value === 'number' ? decimalText(value) : (value ?? '');
    return text.includes('.') ? text.length - text.indexOf('.') - 1 : 0;
  },

  isOutOfDot(field) {
    const places = allowedPlaces(field);
    if (places === undefined || Bill.getDotNum(field.value) <= places) return false;
    ui.toast(`${field.title || field.caption || ''} ${window.loadInternationalWord('小数位超长')}`);
    return true;
  },

  FormatDecimalStr(field, text) {
    const number = leadingNumber(text);
    if (Number.isNaN(number)) return String(text);
    return fixedDecimals(number, writtenPlaces(field));
  },

  isSupportFormatNumber: (field) => writtenKind(field) !== undefined,
  isSupportFormatNumberForTypejson: (field) => Boolean(Number(typeDetails(field).numbit)),
} satisfies Partial<BillMembers>;

export function NumberToFixed(value: Numeric, count: number | string, asNumber = false): string | number {
  const places = Number(count);
  const number = value === undefined ? NaN : Number(value);
  if (Number.isNaN(number)) return '';
  if (!(places >= 0 && places <= 20)) throw new Error('precision must be between 0 and 20');
  const text = padded(roundAt(number, places, Math.round), places);
  return asNumber ? Number(text) : text;
}

/** Where each kind's places stand in a document's header, and under which name in the system settings. */
const sources: [NumberKind, (header: DocumentHeader) => unknown, string][] = [
  ['number', (header) => header.numberbit, 'floatbit'],
  ['money', (header) => header.moneybit, 'moneybit'],
  ['zk', (header) => header.discountbit, 'disbit'],
  ['hl', (header) => header.hlbit, 'hlbit'],
  ['ratebit', (header) => header.ratebit, 'ratebit'],
  ['commprice', (header) => header.pricebit?.comm, 'commpricebit'],
  ['salesprice', (header) => header.pricebit?.sale, 'salespricebit'],
  ['storeprice', (header) => header.pricebit?.store, 'storepricebit'],
  ['financeprice', (header) => header.pricebit?.finance, 'financepricebit'],
];

/** The places of the page's document, completed from the system settings that the host stores after log-in. */
export function pagePlaces(): DecimalPlaces {
  const header = windowDocument()?.header;
  const settings = parseJson<Record<string, unknown>>(stored('body.sys.info')) ?? {};
  const places: DecimalPlaces = { zero: 0, default: { number: 2, money: 2, zk: 2, hl: 2 } };
  for (const [kind, inHeader, setting] of sources) {
    const given = header && inHeader(header);
    const value = isEmpty(given) ? settings[setting] : given;
    if (!isEmpty(value)) places[kind] = Number(value);
  }
  return places;
}

/**
 * The discount on a whole sales document, as an amount or as a rate. It is entered in the bar at the foot of the
 * page, or in the sheet that follows a save; these formulas keep the values that depend on it right at once.
 */
import { toRaw } from 'vue';
import type { CallbackRecord, Field, Group, ToolButton } from '@/shell/page-document';
import { shownList } from './detail-list';
import { fieldNamed, fieldsOf, lastNamed } from './form-fields';
import { readNumber } from './numbers';
import { isEmpty } from './values';

/** The bar at the foot of a bill page. */
export interface BottomTools {
  /** The quantity and the amount of all rows. */
  info: { nums?: string | number; price?: string | number };
  btns: ToolButton[];
  /** The discount fields above the bar. */
  preferentialInfo?: Field[];
  /** In edit mode, the state of the box that ticks all rows. */
  isEdit?: { isEdit?: boolean; isAllSelect?: boolean };
  onlyHasBtns?: boolean;
}

declare global {
  interface PageRoot {
    bottomTools?: BottomTools;
  }
  interface FormHooks {
    /** Builds the detail cards anew, and with them the totals of the bottom bar. */
    dealListview?(page: PageRoot, groups: Group[], answer?: CallbackRecord): void;
    /** The rounding of the sales scripts, which works as that of `Bill`. */
    FormatNumber?(value: string | number, places: number): string | number;
    /** What the user is entering, for the formulas of sales scripts. */
    crrentValue?: Field['value'];
    /** The kind of discount was changed in the bottom bar. */
    HandleSaleWay(): void;
    /** An amount ("c_yhmoney") or a rate ("c_zk") was entered in the bottom bar. */
    HandleFieldFormulSales(value: number, name: string, places: number): void;
    /** Takes the discount off the amount of the bottom bar. */
    yhUpdateMoney(): void;
    /** The kind of discount was changed in the sheet. */
    HandleSaleType(): void;
    /** An amount ("yhmoney") or a rate ("zk") was entered in the sheet. */
    HandleYHDivFormul(changed: Field, index?: number): void;
  }
}

const numberOf = (value: Field['value']) => readNumber(value) || 0;

const childrenOf = (fields: Field[] = []) => fields.flatMap(({ children }) => children ?? []);

/** The kind of a discount, as text: a plain 0 would be posted as nothing. */
const kindOf = ({ value }: Field) => String(numberOf(value));

/** The number in the last record of a name. */
const lastOf = (records: Field[], name: string) => numberOf(lastNamed(records, name)?.value);

function put(records: Field[], name: string | undefined, value: Field['value']): void {
  for (const record of records) if (record.dbname === name) record.value = record.text = value;
}

function rounded(value: number, kind: 'money' | 'zk'): string | number {
  // A rate without decimals would take everything off, or nothing.
  const places = kind === 'zk' ? Bill.dot.zk || 2 : (Bill.dot.money ?? 2);
  return window.FormatNumber?.(value, places) ?? Bill.FormatNumber(value, places);
}

const discounts = () =>
  (window.newApp?.bottomTools?.preferentialInfo ?? []).filter(({ dbname }) => dbname === 'yhdiv');

let isWithoutDiscount = false;

/** Makes the cards and the totals anew: the amount in the bottom bar is that without a discount then. */
function recompute(page: PageRoot): void {
  isWithoutDiscount = true;
  try {
    shownList(page).writeCards();
    window.dealListview?.(page, page.bill?.groups ?? []);
  } finally {
    isWithoutDiscount = false;
  }
}

/** Takes the discount off an amount in the bottom bar that was added up anew. */
export function takeDiscountOff({ bottomTools }: PageRoot): void {
  const [kind, amount, rate] = childrenOf(discounts().slice(0, 1));
  if (!bottomTools || !kind || isWithoutDiscount) return;
  const { info } = bottomTools;
  let price = numberOf(info.price);
  if (numberOf(kind.value) === 0) price -= numberOf(amount?.value);
  else if (numberOf(kind.value) === 1) price *= numberOf(rate?.value) || 1;
  info.price = rounded(price, 'money');
}

/** The amount that a discount is taken off. */
export function amountBeforeDiscount(): number | undefined {
  const page = window.newApp;
  const info = page?.bottomTools?.info;
  if (!info) return undefined;
  const { price } = info;
  recompute(page);
  const amount = readNumber(info.price);
  info.price = price;
  return amount;
}

/** What the sheet has for a discount: its kind, an amount and a rate. */
const discountOf = (fields?: Field[]) => fieldNamed(fields, 'yhdiv')?.children ?? [];

/** Takes a discount into the sheet. An amount puts the rate back, unless that is kept. */
export function discountInSheet(input: Field, keepsRate = false): void {
  const { dbname, value } = input;
  window.crrentValue = value;
  const sheet = window.newApp?.commitLayerData;
  if (!sheet || (dbname !== 'yhmoney' && dbname !== 'zk')) return;
  const [kind] = discountOf(sheet.body.fields);
  if (kind) kind.value = kindOf(kind);
  const inputs = childrenOf(sheet.body.fields);
  const before = lastOf(inputs, 'premoney');
  const isRate = dbname === 'zk';
  const rate = rounded(isRate ? numberOf(value) : keepsRate ? lastOf(inputs, 'zk') : 1, 'zk');
  const total = rounded(isRate ? before * numberOf(rate) : before - numberOf(value), 'money');
  const amount = rounded(before - numberOf(total), 'money');
  // What is being typed stays as it is.
  const others = inputs.filter((child) => toRaw(child) !== toRaw(input));
  put(others, 'zk', rate);
  put(others, 'yhmoney', amount);
  put(sheet.body.fields, 'money1', total);
  if (sheet.footers?.info) sheet.footers.info.money1 = String(total);
}

export const salesFunctions = {
  HandleSaleWay() {
    const fields = fieldsOf(window.newApp?.bill?.groups);
    const posted = childrenOf(fields.filter(({ dbname }) => dbname === 'yhinfo'));
    for (const discount of discounts()) {
      const inputs = childrenOf([discount]);
      const kind = fieldNamed(inputs, 'c_yhtype');
      if (kind) put(posted, 'yhtype', kindOf(kind));
      for (const input of inputs) {
        if (input.dbname === 'c_yhmoney') input.visible = numberOf(kind?.value) === 0;
        if (input.dbname === 'c_zk') input.visible = numberOf(kind?.value) === 1;
      }
      window.yhUpdateMoney();
    }
  },

  HandleFieldFormulSales(value, name, places) {
    const posted = childrenOf(window.newApp?.bill?.groups?.[0]?.fields);
    if (name === 'c_yhmoney' || name === 'c_zk') put(posted, name.slice(2), Bill.FormatNumber(value, places));
    window.yhUpdateMoney();
  },

  yhUpdateMoney() {
    const page = window.newApp;
    if (!page?.bottomTools) return;
    recompute(page);
    takeDiscountOff(page);
  },

  HandleSaleType() {
    const [kind, ...inputs] = discountOf(window.newApp?.commitLayerData?.body.fields);
    const chosen = numberOf(kind?.value);
    const entered = inputs[chosen];
    if (!entered) return;
    // An input that wasn't shown yet may be empty: the amount 0 and the rate 1 take nothing off.
    if (isEmpty(entered.value)) entered.value = entered.defvalue || chosen;
    discountInSheet(entered, true);
  },

  HandleYHDivFormul: (input) => discountInSheet(input),
} satisfies Partial<Window>;

/** What "client:" events call. A page's script may have replaced the functions by then. */
export const salesFormulas = {
  HandleSaleWay: () => window.HandleSaleWay(),
  HandleFieldFormulSales: (value: number, name: string, places: number) =>
    window.HandleFieldFormulSales(value, name, places),
  yhUpdateMoney: () => window.yhUpdateMoney(),
  HandleSaleType: () => window.HandleSaleType(),
  HandleYHDivFormul: (changed: Field) => window.HandleYHDivFormul(changed),
};

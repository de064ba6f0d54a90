/** What the page posts of a report: each field with the first value that it has, and the fields inside it. */
import type { BillValues } from '@/document/bill-values';
import { nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { consentValues } from '@/frame/second-confirmation';
import { stored } from '@/shell/native';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

type Member = 'value' | 'text' | 'defvalue';

export interface Listing {
  /** Where the value of a field is looked for; the first that isn't empty counts. */
  order?: readonly Member[];
  /** Numbers go with the decimals of the page, and of lists what their fields hold; else lists go with their rows. */
  isWritten?: boolean;
  /** The fields inside others stay out. */
  isFlat?: boolean;
}

const usual = ['value', 'text', 'defvalue'] as const;
export const textsFirst = ['text', 'value', 'defvalue'] as const;
export const defaultsFirst = ['value', 'defvalue', 'text'] as const;

const first = (field: Field, order: readonly Member[] = usual): unknown =>
  order.map((member) => field[member]).find((value) => !isEmpty(value)) ?? '';

const isNumber = ({ dbtype }: Field) => dbtype === 'numeric' || dbtype === 'number';

export function reportValues({ order, isWritten, isFlat }: Listing = {}): BillValues {
  const places = windowDocument()?.header.numberbit;
  const values: BillValues = new Map();
  for (const field of fieldsOf(window.newApp?.bill?.groups)) {
    const value = first(field, order);
    if (!isWritten) values.set(nameOf(field), field.listview ? Bill.GetLvwData(field.listview) : value);
    else values.set(nameOf(field), isNumber(field) ? Bill.FormatNumber(value as string, places ?? 0) : value);
    if (!isFlat) for (const child of field.children ?? []) values.set(nameOf(child), first(child));
  }
  return values;
}

/** What the server wants to know of the form beside its values. */
export function layoutValues(event: string): BillValues {
  const form = Bill.NetVerGetBillCBParams();
  return new Map([
    ['__billid', ''],
    ['__billbackevent', event],
    ['__billuiinfo', form.get('__billuiinfo')],
    ['__uilayout', form.get('__uilayout')],
  ]);
}

export function reportEnvelope(values: BillValues, cmdkey: string, cmdtxt?: string): object {
  const datas = Array.from(values, ([id, val]) => ({ id, val }));
  return { model: 'Bill', action: 'init', cmdkey, cmdtxt, session: stored('session'), datas };
}

/** What a dialog has had the user choose; it goes with one request. */
export function withChoice(values: BillValues): BillValues {
  const page = window.newApp;
  const { key, id } = page?.dialogSureParam ?? {};
  if (key) values.set(key, id);
  if (page) page.dialogSureParam = {};
  return values;
}

/** The same, after the user's answer to a question of the server. */
export function withAnswers(values: BillValues): BillValues {
  for (const [name, value] of consentValues()) values.set(name, value);
  return withChoice(values);
}

/** What the page posts of a report: each field with the first value that it has, and the fields inside it. */
import type { BillValues } from '@/document/bill-values';
import { nameOf } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { plainEnvelope } from '@/frame/plain-envelope';
import { consentValues } from '@/frame/second-confirmation';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

type Member = 'value' | 'text' | 'defvalue';

export interface Listing {
  /** Where the value of a field is looked for; the first that isn't empty counts. */
  order?: readonly Member[];
  /** Numbers go with the decimals of the page. */
  isWritten?: boolean;
  /** Of lists goes what their fields hold, not their rows. */
  isRowless?: boolean;
  /** The fields inside others stay out. */
  isFlat?: boolean;
}

const usual = ['value', 'text', 'defvalue'] as const;
export const textsFirst = ['text', 'value', 'defvalue'] as const;
export const defaultsFirst = ['value', 'defvalue', 'text'] as const;

export const heldIn = (field: Field, order: readonly Member[] = usual): unknown =>
  order.map((member) => field[member]).find((value) => !isEmpty(value)) ?? '';

const isNumber = ({ dbtype }: Field) => dbtype === 'numeric' || dbtype === 'number';

export function reportValues({ order, isWritten, isRowless, isFlat }: Listing = {}): BillValues {
  const places = windowDocument()?.header.numberbit;
  const values: BillValues = new Map();
  for (const field of fieldsOf(window.newApp?.bill?.groups)) {
    const value = field.listview && !isRowless ? Bill.GetLvwData(field.listview) : heldIn(field, order);
    values.set(
      nameOf(field),
      isWritten && isNumber(field) ? Bill.FormatNumber(value as string, places ?? 0) : value,
    );
    if (!isFlat) for (const child of field.children ?? []) values.set(nameOf(child), heldIn(child));
  }
  return values;
}

/** What the page shows of the form, as the server keeps it. */
export function layoutValues(): BillValues {
  const form = Bill.NetVerGetBillCBParams();
  return new Map(['__billuiinfo', '__uilayout'].map((name) => [name, form.get(name)]));
}

/** What the server wants to know of the form beside its values, when it is asked what an event means. */
export const eventValues = (event: string): BillValues =>
  new Map([['__billid', undefined], ['__billbackevent', event], ...layoutValues()]);

export const withLayout = (event: string, values: BillValues): BillValues =>
  new Map([...eventValues(event), ...values]);

export const reportEnvelope = (values: BillValues, cmdkey: string, cmdtxt?: string): string =>
  plainEnvelope(values, 'Bill', 'init', cmdkey, cmdtxt);

const SCAN = 'sys.global.pagescanfcallback';

/** What is posted of a scanned code. The server finds out what it stands for. */
export const scanEnvelope = (code: string, order = '0'): string =>
  reportEnvelope(
    new Map<string, unknown>([
      ['__srcdbname', 'sys_global_pages'],
      ['__currcodetext', code],
      ['__cmdtag', '__sys_global_pagescanfcallback'],
      ...layoutValues(),
      ['CodeText', ''],
      ['waid', order],
      ['scanType', '0'],
      ['__msgid', SCAN],
      ['company', ''],
      ['invoiceType', ''],
    ]),
    SCAN,
  );

/** What a dialog has had the user choose; it goes with one request. */
export function withChoice(values: BillValues): BillValues {
  const page = window.newApp;
  const { key, id } = page?.dialogSureParam ?? {};
  if (key) values.set(key, id);
  if (page) page.dialogSureParam = {};
  return values;
}

/** What goes with a save: the user's answer to a question, and that choice. */
export function withAnswers(values: BillValues): BillValues {
  for (const [name, value] of consentValues()) values.set(name, value);
  return withChoice(values);
}

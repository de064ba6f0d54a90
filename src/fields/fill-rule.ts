/**
 * The server's rule for what a form takes of a picked row. Each entry names a field and its columns, "field=column"
 * or "field=text column|value column"; the first one may give the value of the link field itself.
 */
import { cellContent } from '@/document/cells';
import type { Field } from '@/shell/page-document';
import { formFields, formTitle } from './form';
import type { LinkControl } from './link-control';

/** The cells of a picked row by the names of their columns. */
export type Row = Record<string, unknown>;

declare global {
  interface PageRoot {
    /** A picked row fills the field alone for which it was picked. */
    readonly linksFillThemselves?: boolean;
  }
}

interface Entry {
  field?: string;
  text?: string;
  value?: string;
}

function readEntry(entry: string): Entry {
  const [field, columns] = entry.includes('=') ? entry.split('=') : [undefined, entry];
  const [first, second] = columns!.split('|').map((name) => name.trim());
  if (second !== undefined) return { field: field?.trim(), text: first, value: second };
  return field === undefined ? {} : { field: field.trim(), value: first };
}

export const readRule = (rule: string): Entry[] => rule.split(rule.includes(';') ? ';' : ',').map(readEntry);

export function fillFields(link: LinkControl, row: Row, rule: string): void {
  const entries = readRule(rule);
  const content = (column: string) => cellContent(row[column.toLowerCase()] ?? row[column]);
  const textOf = (column: string) => (content(column).text ?? '') as Field['text'];
  const valueOf = (column: string) => (content(column).value ?? '') as Field['value'];

  const { datas, position } = link;
  const [own = {}] = entries;
  if (!formTitle() || window.newApp?.linksFillThemselves) {
    if (own.value !== undefined) datas.value = valueOf(own.value);
    return;
  }

  const isOwn = own.text !== undefined || own.value === (datas.dbname || datas.id);
  const isBill = datas.dbname === 'BillID' && position === undefined;
  const ownColumn = isOwn && !isBill ? own.value : undefined;
  for (const field of formFields()) {
    if (field.dbname === 'InvoiceNumber_Html' && window.dealBxBtnData) fillInvoice(field, row, entries);
    for (const { field: name, text, value } of entries) {
      if (!name || name !== field.dbname) continue;
      if (text !== undefined) field.text = textOf(text);
      if (value !== undefined) field.value = valueOf(value);
    }
    // On forms with a list the rule decides over the field itself, too.
    if (field.uitype === 'listview' && ownColumn !== undefined) datas.value = valueOf(ownColumn);
  }
}

/** Claims for expenses show the invoice's number in a field of two parts: typed, or picked. */
function fillInvoice({ children }: Field, row: Row, entries: Entry[]): void {
  const [typed, picked] = children ?? [];
  if (!typed || !picked?.dbname) return;
  for (const { field } of entries) {
    if (!field?.endsWith(picked.dbname)) continue;
    Object.assign(picked, { value: row.id ?? '', text: row.invoicenum ?? '' });
    Object.assign(typed, { value: '', text: '' });
    window.newApp?.listCallback?.(picked as never, '');
  }
}

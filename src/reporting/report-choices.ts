/** What a choice on a report means for what is posted, and for the fields that later questions read. */
import type { BillValues } from '@/document/bill-values';
import { nameOf } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { placeOf } from '@/document/detail-rows';
import type { FieldCard } from '@/document/field-cards';
import type { Choice } from '@/editor/field-answers';
import { formFields } from '@/fields/form';
import type { LinkRecord } from '@/fields/link-address';
import { t } from '@/shell/language';
import type { Cell, Field, ListView } from '@/shell/page-document';

/** Which columns take what of a serial number that was picked. */
export const serialColumns = {
  OriSeralNumber: 'codeProductID',
  OriSeralNumberTxt: 'codeProduct',
  BatchID: 'codeBatchID',
};

export const isSerial = ({ dbname = '' }: Field): boolean => dbname in serialColumns;

/** Writes a serial number that was picked, with all that belongs to it, into a line and its card. Other picks bring none. */
export function writeSerial({ headers }: ListView, row: Cell[], card: FieldCard, picked: Choice): void {
  if (picked.codeProductID === undefined) return;
  for (const [column, member] of Object.entries(serialColumns)) {
    const place = placeOf(headers, column);
    if (place >= 0) row[place] = picked[member] as Cell;
  }
  for (const cell of card) if (isSerial(cell)) cell.value = row[cell.index!] as Field['value'];
}

/** What the server takes of a picked row, by the names under which it does: "name=column", or the column alone. */
export function returnedBy({ src, ...row }: Choice): Map<string, unknown> {
  const rule = (src as LinkRecord | undefined)?.autocomplete?.returndatacols ?? '';
  const entries = rule.split(/[;,]/).filter(Boolean);
  return new Map(
    entries.map((entry) => {
      const [name = '', column = name] = entry.split('=').map((part) => part.trim());
      return [name, cellContent(row[column.split('|')[0]!.trim()]).value ?? ''];
    }),
  );
}

// Orders and their processes

export const isOrder = ({ title = '' }: Field): boolean =>
  [t('派工/返工单'), 'Dispatch Workers/Rework Order'].some((name) => title.includes(name));

export const isProcess = ({ title }: Field): boolean => Boolean(title?.includes(t('工序')));

/** The place of the row that a choice is about; empty for one in the form. */
type Place = number | '';

/** What the server is told of a process that was chosen. */
export const processChoice = ({ value, text }: Field, place: Place) => ({
  callctrl: 'wpChooseCallback',
  callctrldata: [place, '0', value, text].join(','),
});

/** How it is asked about a single cell. */
export const aboutCell = (call: string, { index, dbname }: Field, place: Place) => ({
  __sys_msgid: '',
  __msgid: 'sys.listview.cellcallback',
  __callname: call,
  __lvwid: 'wplvw',
  __rowindex: place,
  __cellindex: index,
  __coldbname: dbname,
});

/** The same about any other choice in one. */
export const choiceInCell = (cell: Field, place: Place) => ({
  ...aboutCell('WPCallback', cell, place),
  __rowindex: String(place),
  callctrl: 'none',
  callctrldata: '',
});

const textOf = (value: unknown) => (value === undefined || value === null ? undefined : String(value));

/** The chosen option, as the server knows it from other clients. Picked rows have neither a name nor a value here. */
export function chosenElement({ dbname, v }: Choice): string {
  const element = {
    TagName: 'INPUT',
    ID: textOf(dbname),
    Name: '',
    InnerText: '',
    Value: textOf(v),
    Ico: '',
  };
  return JSON.stringify(element);
}

/** The server learns of the choice itself, and of what the form takes of it. */
export function fillChoice(values: BillValues, choice: Choice): void {
  for (const field of formFields()) if (field.uitype === 'htmlfield') values.delete(nameOf(field));
  for (const [name, value] of returnedBy(choice)) if (values.has(name)) values.set(name, value);
  if (choice.src?.dbname === 'CateName' && values.has('CateId')) values.set('CateId', choice.src.value);
  values.set('__RealDomJSON', chosenElement(choice));
}

/** A chosen serial number brings its text and its batch along. */
export function keepBatch({ codeProductID, codeProduct, codeBatchID, src }: Choice): void {
  const taken: Record<string, unknown> = {
    OriSeralNumber: codeProductID,
    OriSeralNumberTxt: codeProduct ?? (codeProductID === undefined ? undefined : src?.text),
    BatchID: codeBatchID,
  };
  for (const field of formFields().flatMap((one) => [one, ...(one.children ?? [])])) {
    const cell = taken[field.dbname ?? ''];
    if (cell !== undefined) field.value = cellContent(cell).value as Field['value'];
  }
}

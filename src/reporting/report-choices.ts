/** What a choice on a report means for what is posted, and for the fields that later questions read. */
import type { BillValues } from '@/document/bill-values';
import { nameOf } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { fieldsOf } from '@/document/form-fields';
import type { Choice } from '@/editor/field-answers';
import type { Field } from '@/shell/page-document';

const formFields = () => fieldsOf(window.newApp?.bill?.groups);

/** The fields that take something of a picked row, with its columns: "field=column|...;field". */
function columnsFor({ src }: Choice): [field: string, column: string][] {
  const rule = src?.autocomplete?.returndatacols;
  if (typeof rule !== 'string') return [];
  const entries = rule.split(/[,;]/).map((entry) => entry.trim());
  return entries.filter(Boolean).map((entry) => {
    const [field = '', column = field] = entry.split('=');
    return [field.trim(), column.split('|')[0]!.trim()];
  });
}

const textOf = (value: unknown) => String(value ?? '');

/** The server learns of the choice itself, and of what the form takes of it. */
export function fillChoice(values: BillValues, choice: Choice): void {
  for (const field of formFields()) if (field.uitype === 'htmlfield') values.delete(nameOf(field));
  for (const [field, column] of columnsFor(choice))
    if (values.has(field)) values.set(field, cellContent(choice[column]).value ?? '');
  if (choice.src?.dbname === 'CateName' && values.has('CateId')) values.set('CateId', choice.src.value);
  const element = {
    TagName: 'INPUT',
    ID: textOf(choice.dbname),
    Name: '',
    InnerText: '',
    Value: textOf(choice.v),
    Ico: '',
  };
  values.set('__RealDomJSON', JSON.stringify(element));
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

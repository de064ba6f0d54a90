/** The inspections that somebody approves: their results are written out, and files and pictures open in the viewers. */
import { fixedDecimals, readNumber } from '@/document/numbers';
import { fileLink, escaped, picture, serverFile } from '@/fields/file-markup';
import { optionsOf } from '@/fields/options';
import { textMarkup } from '@/fields/server-markup';
import { previewTap } from '@/frame/previews';
import type { BillRecord, Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

/** A value lists what it names with commas. What nothing is known of stays as it is. */
const named = (text: string, nameOf: (part: string) => string | undefined) =>
  text
    .split(',')
    .map((part) => nameOf(part) ?? part)
    .join(',');

function resultOf(field: Field): string {
  const { uitype = '', value, numbit, files, source } = field;
  const text = String(value ?? '');
  const fileOf = (part: string) => files?.find(({ dbhwnd }) => String(dbhwnd) === part);
  switch (uitype) {
    case 'numberbox': {
      const number = readNumber(value);
      // Results such as "≥5" are no numbers.
      if (Number.isNaN(number)) return text;
      return fixedDecimals(number, Number(numbit) || windowDocument()?.header.numberbit);
    }
    case 'selectbox':
    case 'radioboxs':
    case 'checkboxs': {
      const options = optionsOf(field);
      const nameOf = (part: string) => options.find(({ v }) => String(v) === part)?.n;
      if (!source) return text;
      return named(text, (part) => {
        const name = nameOf(part);
        return name === undefined ? undefined : escaped(name);
      });
    }
    case 'uploadbox':
      return named(text, (part) => (fileOf(part) ? fileLink(fileOf(part)!) : undefined));
    case 'picturebox':
      if (!files?.length) return text;
      return files
        .filter(({ dbhwnd }) => text.split(',').includes(String(dbhwnd)))
        .map((file) => picture(serverFile(file)))
        .join('');
    default:
      return text;
  }
}

/** Writes the results out in place of their fields. Texts of the server are cleaned where they are drawn. */
export function showResults(bill?: BillRecord): void {
  for (const group of bill?.groups ?? []) {
    if (group.dbname !== 'QCProjectGroup') continue;
    for (const field of group.fields as (Field & { htmlText?: string })[]) {
      const { uitype, fronttext = '', unit = '', remark = '' } = field;
      const behind = uitype === 'numberbox' ? unit : unit + remark;
      field.htmlText = textMarkup(`${fronttext}${resultOf(field)}${behind}`);
    }
  }
  document.addEventListener('click', previewTap, true);
}

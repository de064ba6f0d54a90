/** A line that was edited on a page of its own comes back into the form. */
import { postsAs } from '@/document/cells';
import { fieldNamed } from '@/document/form-fields';
import type { DetailList } from '@/document/detail-list';
import type { DetailCard } from '@/document/detail-rows';
import type { BillRecord, Cell, Field } from '@/shell/page-document';
import { serialNumbers } from './count-cards';
import { isSerials } from './count-quantities';

const choices = ['selectbox', 'linkbox'];

/** Links go with their cell, and so does what stands for a warehouse. */
const cellOf = ({ dbname, value, links }: Field): Cell =>
  links?.length || dbname === 'ku'
    ? `__json:${JSON.stringify({ fieldvalue: value, ...(links?.length && { links }) })}`
    : value;

/** Columns that the page of the line doesn't have stay as they are. */
export function takeEditedLine(list: DetailList, card: DetailCard, { groups }: BillRecord): void {
  const line = list.line(card);
  if (!line) return;
  const { pName, pInfos } = card.infos;
  for (const field of groups?.[0]?.fields ?? []) {
    const { dbname = '', value, text, uitype = '' } = field;
    // A cell may carry more than its value, and a product is known by its cells.
    const cell = cellOf(field);
    if (!postsAs(line.get(dbname), cell)) line.set(dbname, cell);
    if (pName.dbname === dbname) pName.value = pName.text = value;
    for (const info of pInfos.filter((info) => info.dbname === dbname)) {
      info.value = choices.includes(uitype) ? text : value;
      info.text = text;
    }
    const entry = fieldNamed(card.details, dbname);
    if (!entry) continue;
    Object.assign(entry, { value, text });
    if (isSerials(entry)) entry.value = entry.text = serialNumbers(value);
  }
}

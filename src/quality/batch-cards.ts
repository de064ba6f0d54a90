/** The products of an inspection, each as a card: what it is called, and a field for every column of its row. */
import { toRaw } from 'vue';
import { cellContent, plainCell } from '@/document/cells';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { rowKey } from '@/document/row-key';
import { isEmpty, isSet } from '@/document/values';
import { createCard } from '@/editor/card';
import { formHeader } from '@/fields/form';
import { hasValue, optionsOf } from '@/fields/options';
import { clone } from '@/shell/clone';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader, ListView } from '@/shell/page-document';

/** What stands at the top of a card, by a part of the column's name. */
const headings: [part: string, title: (column: ColumnHeader) => string | undefined][] = [
  ['ProductName', () => t('产品名称')],
  ['Order1', () => t('编号')],
  ['Type1', ({ title }) => title],
];
const headingOf = ({ dbname = '' }: ColumnHeader) => headings.find(([part]) => dbname.includes(part));

/** From the end of a row, the place of the product's unit. */
const UNIT = -3;

/** What cells don't take from their columns: they hold values of their own, with the decimals of the page. */
const leftOut: CardField = {
  defvalue: undefined,
  defaultVal: undefined,
  numbit: undefined,
  min: undefined,
  max: undefined,
  formathtml: undefined,
};

/** A number as the page writes it; anything else stays. */
export function asWritten<Value>({ uitype = '', unit }: ColumnHeader, value: Value): Value | string {
  if (!/number|ratebitbox/.test(uitype)) return value;
  const { numberbit, ratebit } = formHeader();
  return fixedDecimals(readNumber(value as string) || 0, unit?.includes('%') ? ratebit : numberbit);
}

/** The field in which a cell is shown and edited. */
function fieldFor(column: ColumnHeader, cell: Cell, isShown: boolean, unit: Cell): CardField {
  const { dbname = '', uitype, dbtype, notnull, min, max } = column;
  const { value, text, links, source } = cellContent(cell);
  const isChoice = uitype === 'selectbox';
  const field: CardField = {
    ...column,
    title: column.title ?? '',
    uitype: uitype === 'none' ? `${dbtype}box` : uitype,
    value: (value ?? '') as CardField['value'],
    text: (isChoice ? '' : (text ?? '')) as CardField['text'],
    links: links ?? column.links,
    source: source ?? clone(column.source),
    unit: dbname.includes('Recnum') ? String(cellContent(unit).text ?? '') : (column.unit ?? ''),
    visible: isShown,
    // Nobody could fill in what isn't there to be seen.
    notnull: isShown && (isChoice || isSet(notnull)),
    ...leftOut,
  };
  if (uitype === 'numberbox' && !isEmpty(min) && min !== 0) {
    Object.assign(field, { min: Number(min).toFixed(8), max: Number(max).toFixed(8) });
  }
  if (isChoice) choose(field);
  const written = asWritten({ uitype, unit: field.unit }, field.value);
  if (written !== field.value) field.value = field.text = written;
  return field;
}

/** Shows what the chosen option is called. What becomes of goods that failed is always decided. */
function choose(field: CardField): void {
  if (isEmpty(field.value)) return;
  const options = optionsOf(field);
  const chosen = options.find((option) => hasValue(option, field.value));
  const option = chosen ?? (field.dbname === 'SpResult' ? options[0] : undefined);
  if (option) Object.assign(field, { value: option.v, text: option.n });
}

/** Makes the card for a row of a list. Products without a number go by their order and their names. */
export function batchCard({ headers, showmaps = [] }: ListView, row: Cell[], order: unknown): DetailCard {
  const lines = headers.flatMap((column, at): CardField[] => {
    const heading = headingOf(column);
    if (!heading) return [];
    const { text } = cellContent(row[at]);
    return [
      { dbname: column.dbname, title: heading[1](column), value: text, text, visible: true } as CardField,
    ];
  });
  const id = plainCell(row[headers.findIndex(({ dbname }) => dbname === 'Id')]);
  const names = [id || order, ...lines.map(({ text }) => text)];
  const card = createCard(rowKey(row), 0, names.join('\n'));
  const [name, ...others] = lines;
  if (name) card.infos.pName = name;
  card.infos.pInfos = others;
  card.details = headers.map((column, at) => {
    const isShown = showmaps.includes(at) && !headingOf(column);
    return fieldFor(toRaw(column), row[at], isShown, row[row.length + UNIT]);
  });
  return card;
}

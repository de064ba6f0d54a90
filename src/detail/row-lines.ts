/** What the cells of a list view say on the cards of a read-only page. */
import type { Placing, Step } from '@/cards/card-rules';
import { cellInAnyCase, textIn } from '@/cards/card-steps';
import { fillAddress } from '@/cards/row-cards';
import { statusClass } from '@/cards/status-tags';
import { cellContent, decodeCell, isEncoded, postedText } from '@/document/cells';
import { evaluate, type Value } from '@/document/expressions';
import { optionOf } from '@/document/form-fields';
import { fillTemplate } from '@/document/templates';
import { escaped } from '@/fields/file-markup';
import { withSession } from '@/fields/stored-files';
import { toMarkup } from '@/shell/formatted-text';
import { t } from '@/shell/language';
import { readCall, tryLiteral } from '@/shell/literals';
import type { ColumnHeader, StoredFile } from '@/shell/page-document';
import { OWN_LINK } from '@/shell/written-links';
import { fieldText, pictureFile } from './field-text';

/** What a cell stands for in an address. */
const addressed = (cell: unknown) => {
  try {
    return postedText(cell);
  } catch {
    return cell;
  }
};

/** The same in the links of a row's lines, where 0 counts as empty. */
const linked = (cell: unknown) => (cell && addressed(cell)) || '';

/** The address in the template of a link. Its names stand in braces, or all without. */
export function rowAddress(template: string, cell: (name: string) => unknown): string {
  const value = (name: string) => addressed(cell(name));
  if (/\{@\w+\}/.test(template)) return fillAddress(template, value);
  return fillTemplate(template, value, { url: true, placeholders: ['@name'] });
}

/** A word that opens a server page. */
const pageLink = (label: string, url: string, mark = '') => `<u url="${escaped(url)}" ${mark}>${label}</u>`;

// The text, step by step

const thumbnail = (file: StoredFile) =>
  `<img class="thumbnail" src="${escaped(withSession(pictureFile(file)))}">`;

function cellText(cell: unknown): string {
  if (!isEncoded(cell)) return String(cellContent(cell).text ?? '');
  try {
    const { files, links, source, fieldvalue, text } = decodeCell(cell);
    if (files) return (files as StoredFile[]).map(thumbnail).join('');
    if (links) return links.map(({ title = '' }) => title).join(', ');
    if (source) return optionOf(source, fieldvalue)?.n ?? '';
    return text ?? '';
  } catch {
    return cell;
  }
}

const rowNumbers = ['lwwindexcol', 'lvwindexcol'];

export const read: Step = ({ item, value, column }) => {
  const isNumber = item.caption === t('序号') && rowNumbers.includes(column?.uitype ?? '');
  item.text = isNumber ? String(Number(value) + 1) : cellText(value);
  item.type = column?.dbname;
};

/** Places of columns by their names, in their own letter case and in lower case. */
export function placesOf(headers: readonly ColumnHeader[]): Record<string, number> {
  const places: Record<string, number> = {};
  headers.forEach(({ dbname = '' }, place) => (places[dbname] = places[dbname.toLowerCase()] = place));
  return places;
}

export const format =
  (index: Record<string, number>): Step =>
  (placing) => {
    const { item, column = {}, card } = placing;
    const { fronttext = '' } = column;
    // An empty cell shows nothing, whatever its column holds.
    const text = fieldText({ ...column, text: '', value: '', defvalue: '' }, item.text, {
      row: card.sourceData.row,
      index,
    });
    const [, name] = /@(\w+)/.exec(fronttext) ?? [];
    if (!name) item.text = text;
    else {
      const front = cellText(cellInAnyCase(placing.card)(name));
      item.text = text.includes(fronttext) ? text.replace(fronttext, () => front) : `${front} ${text}`;
    }
  };

/** A button in the markup of a cell becomes a link behind its words. */
const linkInMarkup: Step = ({ item }) => {
  const { body } = new DOMParser().parseFromString(textIn(item), 'text/html');
  const button = body.querySelector('#confirm-btn');
  if (!button) return;
  const label = button.textContent ?? '';
  const words = (body.textContent ?? '').replace(label, '');
  item.text = escaped(words) + pageLink(escaped(label), button.getAttribute('url') ?? '');
};

/** The link that a column describes: a call with the title, the address and two rights. */
const describedLink: Step = ({ item, column, card }) => {
  const call = readCall((column?.formathtml ?? '').replace('script:', ''));
  if (call?.name !== 'app.CLinkHtml') return;
  const cell = cellInAnyCase(card);
  const [title, url, ...rights] = call.args.map((arg) => {
    const quoted = /^["']/.test(arg) && tryLiteral<string>(arg);
    if (typeof quoted === 'string') {
      const value = (name: string) => linked(cell(name));
      return fillTemplate(quoted, value, { placeholders: ['{@name}', '@name'] });
    }
    return arg && evaluate(arg, (name) => String(linked(cell(name))), undefined);
  });
  const [listRight, detailRight] = rights as (string | number | undefined)[];
  const link = app.CLinkHtml(title as string, url as string, listRight, detailRight);
  if (link.url && link.isDetailsPower) item.text = pageLink(toMarkup(textIn(item)), link.url, OWN_LINK);
};

export const links: Step = (placing) => {
  if (textIn(placing.item).includes('onclick')) return linkInMarkup(placing);
  return placing.column?.formathtml?.includes('script:app.CLinkHtml') ? describedLink(placing) : undefined;
};

export const captionInRow: Step = ({ item, card }) => {
  const [, name] = /\{@(\w+)\}/.exec(item.caption ?? '') ?? [];
  if (name) item.caption = cellText(cellInAnyCase(card)(name));
};

/** Goods that the customer supplies have a mark in their name. */
const isMarkup = (text: string) => text.includes('</') && !/>(?:客|Cu)<\//.test(text);

export const asMarkup: Step = ({ item, name }) => {
  if (name !== 'Title' && isMarkup(textIn(item))) item.type = 'html';
};

const granted = new Set<unknown>([1, '1', '_url', true, 'true', '0']);

/** The link of a column, unless it is that of the whole card. */
export const ownLink =
  (cardLink: string): Step =>
  ({ item, column, card, cell }) => {
    const { linkurl = '', linkpower } = column?.mobileui ?? {};
    const power = linkpower ? cell(String(linkpower)) : 1;
    if (!linkurl || !granted.has(power) || (linkurl === cardLink && item.type !== 'title')) return;
    const valueOf = cellInAnyCase(card);
    item.url = rowAddress(linkurl, (name) => linked(valueOf(name))).replace("'", '');
    item.type = power === '0' ? column?.dbname : 'html';
  };

// Attributes that the server computes for each row

interface Display {
  kind: string;
  result: Value;
}

/** The last attribute of the column that has a value in the row. Columns that the list lacks are empty. */
export function displayOf({ column, card }: Placing): Display {
  const cell = cellInAnyCase(card);
  const operand = (name: string): Value => {
    const value = cell(name);
    if (value === undefined) return '';
    if (name === 'BudNum') return Bill.FormatNumber(value as number, Bill.dot.number ?? 0);
    if (name === 'BudMoney') return Number(Bill.FormatNumber(value as number, Bill.dot.money ?? 0));
    return typeof value === 'number' ? value : cellText(value);
  };
  return (column?.dynattributes ?? []).reduce<Display>(
    (display, { n, v }) => {
      const result = evaluate(v, operand, null);
      return result === null ? display : { kind: n, result };
    },
    { kind: '', result: '' },
  );
}

/** A word behind the name of a product, in the colours of a status. */
export const tag = (text: string, className: string = statusClass(text)) =>
  ` <span class="card-tag list-status-${className}">${escaped(text)}</span>`;

/** What rules do with the items of cards. */
import { cellContent, plainCell } from '@/document/cells';
import { evaluate, evaluateCondition, rules, type Value, unknownName } from '@/document/expressions';
import { linkArguments } from '@/document/link-call';
import { fixedDecimals, readNumber } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { isEmpty } from '@/document/values';
import { isMarkup } from '@/shell/formatted-text';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { Cell, ColumnHeader } from '@/shell/page-document';
import type { CardItem, ListCard, NamedCard } from './card';
import type { CellOf, Placing, Step } from './card-rules';
import { pictureAddress } from './pictures';
import { columnName, fillAddress, textOf } from './row-cards';
import { statusTags } from './status-tags';

export const textIn = ({ text = '' }: CardItem): string => String(text);

export const into =
  (list: 'avatar' | 'headers' | 'fields' | 'buttons'): Step =>
  ({ card, item }) =>
    card[list].push(item) > 0;

// Places

export const title = into('headers');

/** A title, and behind it the cell of another column. */
export const titleWith =
  (column: string): Step =>
  ({ card, item, cell }) =>
    card.headers.push(item, { caption: item.caption, text: textOf(cell(column)) }) > 0;

/** A caption and its value. */
export const line: Step = ({ card, item }) => {
  if (textIn(item).includes('</')) item.type = 'html';
  return card.fields.push(item) > 0;
};

/** The same, with its text as it is. */
export const plainLine = into('fields');

/** The same, for a card that is drawn by the names of its columns. */
export const namedLine: Step = (placing) => {
  const card = placing.card as NamedCard;
  card.dic = { ...card.dic, [placing.name]: placing.item };
  return plainLine(placing);
};

/** A line, unless it has neither caption nor text. */
export const anyLine: Step = (placing) => (placing.item.caption || placing.item.text ? line(placing) : true);

/** A line, unless there is nothing to show; a link needs both its caption and its text. */
export const filledLine: Step = (placing) => (isFilled(placing) ? line(placing) : true);

/** Whether there is such a line. */
export const isFilled = ({ item: { caption, text, type } }: Placing): boolean =>
  Boolean(type === 'link' ? caption && text : caption || text);

/** Status words, in place of those that the card has. */
export const status: Step = ({ card, item, page }) => {
  card.status = statusTags(textIn(item), (word) => page.testStatus(word));
  return true;
};

/** Status words, beside those that the card has. */
export const moreStatus: Step = ({ card, item, page }) =>
  card.status.push(...statusTags(textIn(item), (word) => page.testStatus(word))) > 0;

/** The first of the status words, beside those that the card has. */
export const furtherStatus: Step = ({ card, item, page }) =>
  card.status.push(statusTags(textIn(item), (word) => page.testStatus(word))[0]!) > 0;

/** All words of the first column with a status, and the first one of each further column. */
export const statusFirst: Step = (placing) => (placing.card.status.length ? furtherStatus : status)(placing);

/** A picture whose address stands there as it is. */
export const photo = into('avatar');

export const picture: Step = ({ card, item }) =>
  card.avatar.push({ ...item, text: pictureAddress(textIn(item)) }) > 0;

/** A link that the cell describes as a call, with the names of columns in it. Without a title it shows nothing. */
export const calledLink: Step = ({ item, cell }) => {
  const link = linkArguments(textIn(item), (name) => textOf(cell(name)));
  if (!link) return;
  const { text = '', url } = app.CLinkHtml(...link);
  Object.assign(item, { text }, url && { type: 'html', url, isFromText: true });
};

export const company: Step = ({ card, item }) => {
  card.company = item;
  return true;
};

/** The column marks urgent orders with "1". */
export const urgency: Step = ({ card, item }) => {
  card.showOrderUrgentLabel = textIn(item);
  return true;
};

export const hidden: Step = () => true;

// Buttons

/** A button, if the item has an address and nothing but a text. */
export const button: Step = ({ card, item }) =>
  item.url && item.text && !item.caption ? card.buttons.push(item) > 0 : true;

/** A button that opens the address of the item, or of its column. */
export const linkButton: Step = ({ card, item, column, cell }) => {
  const link = column?.mobileui?.linkurl;
  const url = item.url ?? (link && fillAddress(link, cell));
  return url && item.text ? card.buttons.push({ ...item, url }) > 0 : true;
};

const isButton = (held: unknown): held is CardItem => held !== null && typeof held === 'object';

const heldButtons =
  (held: (value: unknown) => unknown[], address: (url?: string) => string | undefined): Step =>
  ({ card, item: { caption, text } }) => {
    const buttons = held(parseJson(text)).filter(isButton);
    card.buttons.push(...buttons.map(({ text, url }) => ({ caption, text, url: address(url) })));
    return true;
  };

/** Buttons that the cell holds as JSON text, each with its text and address. One may stand there without a list. */
export const jsonButtons = heldButtons(
  (value) => [value].flat(),
  (url) => window.getvirurl(url),
);

/** A list of them, with the addresses as they stand there. */
export const plainButtons = heldButtons(
  (value) => (Array.isArray(value) ? value : []),
  (url) => url,
);

const QUOTED = /'(?:[^'\\]|\\.)*'|"(?:[^"\\]|\\.)*"/g;

/** Conditions may name columns inside quoted texts, too. */
const withQuotedCells = (condition: string, cell: CellOf) =>
  condition.replace(QUOTED, (quoted) =>
    fillTemplate(quoted, (name) => textOf(cell(name)).replace(/[\\'"]/g, '\\$&'), {
      placeholders: ['@name'],
    }),
  );

/** A cell as conditions read it: a number or a truth where it is one. A column that the list lacks fails. */
const operand =
  (cell: CellOf) =>
  (name: string): Value => {
    const value = cell(name);
    if (value === undefined) return unknownName(name);
    const text = textOf(value);
    if (text === 'true' || text === 'false') return text === 'true';
    return text === '' || Number.isNaN(Number(text)) ? text : Number(text);
  };

/** What an expression of the server gives in a row; nothing when it can't be read. */
const inRow = (condition: string, cell: CellOf) =>
  evaluate(withQuotedCells(condition, cell), operand(cell), undefined);

/** The same for the rule of a column or a button. A cell with any other text counts only inside quotes. */
const ruleInRow = (rule: string, cell: CellOf) => {
  const valueOf = operand(cell);
  const bind = (name: string) => {
    const value = valueOf(name);
    return typeof value === 'string' && value ? unknownName(name) : value;
  };
  return evaluate(withQuotedCells(rule, cell), bind, undefined, rules);
};

/**
 * The same where a column that the list lacks is empty, and what a condition joins gives true or false. One that can't be
 * read gives the empty text.
 */
export const conditionInRow = (condition: string, cell: CellOf): Value =>
  evaluateCondition(withQuotedCells(condition, cell), (name) => {
    const text = textOf(cell(name));
    return text === '' || Number.isNaN(Number(text)) ? text : Number(text);
  });

const SCRIPT = 'script:';

/**
 * What the expression of a column makes of a row; nothing without one that can be read. Where an item is given, its
 * caption stands in the expression for its text, with "@" or without.
 */
export function columnText(
  { formathtml = '' }: ColumnHeader,
  cell: CellOf,
  { caption, text }: CardItem = {},
): string | undefined {
  const start = formathtml.indexOf(SCRIPT);
  if (start < 0) return undefined;
  let expression = formathtml.slice(start + SCRIPT.length);
  if (caption) {
    const word = new RegExp(`(^|[^@\\w])(${caption})\\b`);
    expression = expression.replace(/^@(?!\w)/, '').replace(word, '$1@$2');
  }
  const value = inRow(expression, (name) => (name === caption ? text : cell(name)) ?? '');
  return value === undefined ? undefined : String(value || '');
}

const MARK = 'button:';

/**
 * Buttons that are posted with their row, from a text like "button:[修改,@complete][删除,@deletePower&&@complete,1]".
 * The row has those whose condition holds. `key` is the column that tells the rows apart.
 */
export const rowButtons =
  (key = 'id', holds: (condition: string, cell: CellOf) => unknown = ruleInRow): Step =>
  ({ card, item, cell }) => {
    const [, list] = textIn(item).split(MARK);
    if (!list) return true;
    const { cols, row } = card.sourceData;
    const itemIdIndex = cols.findIndex(({ dbname }) => dbname === key);
    card.buttons = list.split('][').flatMap((entry) => {
      const [label = '', condition = ''] = entry.replace(/^\[|\]$/g, '').split(',');
      if (!holds(condition, cell)) return [];
      return {
        caption: item.caption,
        text: t(label),
        commitText: label,
        url: 'callback',
        callback: 'sys.listview.handlebtnclick',
        itemId: row[itemIdIndex],
        itemIdIndex,
      };
    });
    return true;
  };

// Changes

export const captioned =
  (caption: string): Step =>
  ({ item }) =>
    void (item.caption = t(caption));

/** For items whose layout brings no caption. */
export const captionedAtLeast =
  (caption: string): Step =>
  ({ item }) =>
    void (item.caption ||= t(caption));

export const withoutTags = (markup: string): string => markup.replace(/<[^>]*>/g, '');

export const withoutMarkup: Step = ({ item }) => {
  const text = textIn(item);
  item.text = isMarkup(text) ? withoutTags(text) : text;
};

/** What a cell shows: its text, or that of its markup. */
export const shownText = (text: string): string =>
  text.includes('</')
    ? (new DOMParser().parseFromString(text, 'text/html').body.textContent ?? '').trim()
    : text;

/** The elements of a cell's markup that match. */
export function elementsIn(markup: string, selector: string): Element[] {
  if (!markup.includes('<')) return [];
  return Array.from(new DOMParser().parseFromString(markup, 'text/html').querySelectorAll(selector));
}

/** The address that an element opens when it is tapped. */
export const openedBy = (element?: Element): string | undefined =>
  /app\.OpenUrl\(\s*["']([^"']*)["']/.exec(element?.getAttribute('onclick') ?? '')?.[1];

/** The text of a link in the cell's markup, with the address that the link opens. Other markup stays. */
export const markupLink: Step = ({ item }) => {
  const markup = textIn(item);
  if (!markup.includes('</')) return;
  const url = openedBy(elementsIn(markup, '[onclick]')[0]);
  if (!url) return;
  Object.assign(item, {
    text: withoutTags(markup),
    type: 'html',
    url: window.getvirurl(url),
    isFromText: true,
  });
};

/** In some source tables an item also opens its address when its action says so itself, and names no column. */
export const linkByAction: Step = ({ item, field, cell }) => {
  if (field?.url && columnName(field.action) === '_url') item.url = fillAddress(field.url, cell);
};

/** Without a text there is nothing to tap. */
export const noEmptyLink: Step = ({ item }) => {
  if (!item.text) item.url = undefined;
};

/** The column's own link, if it has one beside that of the row. */
export const ownLink: Step = ({ card, item, column, cell }) => {
  const link = column?.mobileui?.linkurl;
  const [first] = card.sourceData.cols as [typeof column];
  if (link && link !== first?.mobileui?.linkurl)
    Object.assign(item, { url: fillAddress(link, cell), type: 'html' });
};

/** The same, where the row gives the right to open it. */
export const permittedLink: Step = (placing) => {
  const power = placing.column?.mobileui?.linkpower;
  if (!power || Number(placing.cell(String(power))) === 1) ownLink(placing);
};

/** The same, unless the row denies the right: a column without one is open to all. */
export const grantedLink: Step = (placing) => {
  const right = placing.cell(String(placing.column?.mobileui?.linkpower));
  if (right === undefined || right) ownLink(placing);
};

/** The row is opened by the link of another column than the first. */
export const rowLinkOf =
  (place: number): Step =>
  ({ card: { sourceData }, cell }) => {
    const { linkurl, linkpower } = (sourceData.cols[place] as ColumnHeader | undefined)?.mobileui ?? {};
    sourceData.url = linkurl && fillAddress(linkurl, cell);
    sourceData.hasPower = cell(String(linkpower)) ?? true;
  };

/** Finds cells by names in letters of any case. */
export const cellInAnyCase =
  ({ sourceData: { cols, row } }: ListCard): CellOf =>
  (name) => {
    const place = cols.findIndex(({ dbname }) => String(dbname).toLowerCase() === name.toLowerCase());
    return place < 0 ? undefined : (plainCell(row[place] as Cell) ?? '');
  };

/** The server page of a row, as the list as a whole names it. */
export const pageOfRows = ({ page }: Placing): string | undefined =>
  (page.qvml?.body.report?.listview as { ui?: { mobilerowurl?: string } } | undefined)?.ui?.mobilerowurl;

/** The row is opened by this address, in which columns stand as "@name", in letters of any case. */
export const opensRow =
  (address: (placing: Placing) => string | undefined): Step =>
  (placing) => {
    const { card } = placing;
    const options = { placeholders: ['@name' as const], url: true };
    const link = address(placing);
    const cell = cellInAnyCase(card);
    card.sourceData.url = link && fillTemplate(link, (name) => cellContent(cell(name)).value, options);
  };

/** The address that another cell of the row holds. */
export const opensCell =
  (place: number): Step =>
  ({ card, item }) =>
    void (item.url = textOf(card.sourceData.row[place]));

/** Also a 0 is shown, which is left out otherwise. */
export const withZero: Step = ({ item, value }) => void (item.text = textOf(value));

const named = (reference: string | undefined, cell: CellOf) =>
  reference ? textOf(cell(reference.replace('@', ''))) : '';

/** The unit that a row names for a column. */
export const unitOf = ({ column, cell }: Placing): string => named(column?.unit, cell);

/** A number with the decimal places of its column, behind its sign when the column names one. */
export const amount: Step = ({ item, value, column, cell }) => {
  if (!column || !Bill.isSupportFormatNumber(column)) return;
  const sign = named(column.fronttext, cell);
  item.text = (sign && `${sign} `) + Bill.FormatDecimalStr(column, textOf(value));
};

/** The same in a source table, whose layout names the places. */
export const tableAmount: Step = ({ item, field }) =>
  void (item.text = Bill.FormatDecimalStr(field as ColumnHeader, textIn(item)));

/** What is shown, with the decimal places of its column. An empty text becomes a 0. */
export const rounded: Step = ({ item, column }) => {
  if (column && Bill.isSupportFormatNumber(column)) item.text = Bill.FormatDecimalStr(column, textIn(item));
};

/** A number with the decimal places of the page. What is no number is read as one, or stays as it is. */
export const withPlaces =
  (read = (text: string) => readNumber(text) || 0): Step =>
  ({ item, page }) => {
    const { numberbit } = page.qvml?.header ?? {};
    const number = read(textIn(item));
    if (!isEmpty(numberbit) && !Number.isNaN(number)) item.text = fixedDecimals(number, Number(numberbit));
  };

const shortened =
  (change: (text: string) => string | undefined): Step =>
  ({ item, value }) => {
    const text = textIn(item);
    if (!text.includes('</') && typeof value !== 'number') item.text = change(text);
  };

/** The day of a date and time. */
export const day = shortened((text) => text.slice(0, 10));

/** The same, where days are written in any length. */
export const beforeBlank = shortened((text) => text.split(' ')[0]);

/** The text, and behind it what the first of these columns holds that isn't empty. */
export const followedBy =
  (...columns: (string | number)[]): Step =>
  ({ card, item, cell }) => {
    const cells = columns.map((column) =>
      textOf(typeof column === 'number' ? card.sourceData.row[column] : cell(column)),
    );
    item.text = `${textIn(item)}  ${cells.find(Boolean) ?? ''}`;
  };

/** A number with the unit that its row names. */
export const withUnit: Step = (placing) => {
  const { item, value } = placing;
  const unit = unitOf(placing);
  if (unit) item.text = `${textIn(item) || textOf(value)} ${unit}`;
};

/** Leaves the item out of the rows in which the first attribute of its column gives this word. */
export const unless =
  (word: string, read: (rule: string, cell: CellOf) => unknown = ruleInRow): Step =>
  ({ column, cell }) => {
    const [attribute] = column?.dynattributes ?? [];
    return Boolean(attribute?.v) && read(attribute!.v, cell) === word;
  };

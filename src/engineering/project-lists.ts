/** The lists of projects: what their cards have in common, and what stands on their buttons. */
import type { CardItem } from '@/cards/card';
import type { CardRule, CellOf, Placing, Step } from '@/cards/card-rules';
import {
  conditionInRow,
  line,
  linkButton,
  ownLink,
  status,
  textIn,
  title,
  withUnit,
  withZero,
} from '@/cards/card-steps';
import { fillAddress, textOf } from '@/cards/row-cards';
import { linkArguments } from '@/document/link-call';
import { parseJson } from '@/shell/json';
import type { ColumnHeader } from '@/shell/page-document';

// Cards

/** Status words, in place of those that the card has. */
export const ownStatus = (column: string): CardRule => [{ column }, withZero, status];

/** A number with its decimals and its unit; where its row names no unit, it stays as it came. */
export const measured: Step = (placing) => {
  const { item, value, column, cell } = placing;
  if (!column?.unit || !textOf(cell(column.unit.replace('@', '')))) return;
  if (Bill.isSupportFormatNumber(column)) item.text = Bill.FormatDecimalStr(column, textOf(value));
  withUnit(placing);
};

/**
 * The link that a column describes as "script:app.CLinkHtml('title','address?ord='+@ord,1,1)", unless it is that of the
 * rows. `isLink` says which addresses count.
 */
export const describedLink =
  (isLink: (template: string) => boolean = () => true): Step =>
  ({ card, item, column, cell }) => {
    if (!column?.formathtml?.includes('script:app.CLinkHtml')) return;
    const [, address = ''] = column.formathtml.split(',');
    const template = `${address.replace("'+@", '{@').replace("'", '').replace('sysn', '').replace(' ', '')}}`;
    const [first] = card.sourceData.cols as ColumnHeader[];
    if (template === first?.mobileui?.linkurl || !isLink(template)) return;
    Object.assign(item, { url: fillAddress(template, cell), type: 'html' });
  };

/**
 * A link that is described as a call: by its column, for those who may read what it opens, or in the cell itself, for
 * everybody.
 */
export const calledLink =
  (from: 'column' | 'cell'): Step =>
  ({ item, column, cell }) => {
    const isInCell = from === 'cell';
    const call = isInCell ? textIn(item) : column?.formathtml;
    const filled = (name: string) => {
      const text = textOf(cell(name));
      return text === '0' ? '' : text;
    };
    const values = linkArguments(call ?? '', filled, isInCell ? 2 : 4);
    const { text, url, isDetailsPower } = values ? app.CLinkHtml(...values) : {};
    if (url && (isInCell || (text && isDetailsPower)))
      Object.assign(item, { url, type: 'html', isFromText: isInCell }, text && { text });
  };

/** The first attribute of the column says in which rows it is hidden; without one it is hidden in all. */
export const isShownInRow = ({ column, cell }: Placing): boolean => {
  const [attribute] = column?.dynattributes ?? [];
  return attribute?.n === 'display' && conditionInRow(String(attribute.v ?? ''), cell) !== 'hidden';
};

/** In reports of work, a condition names columns alone. A single one has to be 1; of several, none may be empty or 0. */
export function reportCondition(condition: string, cell: CellOf): boolean {
  const values = condition.split('&&').map((part) => {
    const [, name] = /^@(\w+)$/.exec(part) ?? [];
    return name ? Number(textOf(cell(name)) || 0) : 0;
  });
  return values.length > 1 ? values.every((value) => value !== 0) : values[0] === 1;
}

/** The rules for what is taken out for a project, or brought back. `changes` are for what stands on the lines. */
export const materialRules = (titles: string[], buttons: string[], ...changes: Step[]): CardRule[] => [
  [{ column: titles }, title],
  ownStatus('statusmuiti'),
  [{ column: buttons }, linkButton],
  [{}, ownLink, ...changes, line],
];

// Buttons

/** Buttons whose labels stay as the server has written them. */
export const asWritten =
  (buttons: Step): Step =>
  (placing) => {
    const { card } = placing;
    buttons(placing);
    card.buttons = card.buttons.map(({ commitText, ...button }) => ({ ...button, text: commitText }));
    return true;
  };

/** The buttons that a cell holds as JSON text, each with its name and address. */
export function namedButtons({ text }: CardItem): CardItem[] {
  const held = parseJson<({ Name?: string; Url?: string } | null)[]>(text);
  return Array.isArray(held) ? held.map((button) => ({ text: button?.Name, url: button?.Url })) : [];
}

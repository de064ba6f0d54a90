/** Lists of production and its inspections: the captions of their columns say where things stand on a card. */
import { fillTemplate } from '@/document/templates';
import { fixedDecimals, leadingNumber } from '@/document/numbers';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import type { ColumnHeader } from '@/shell/page-document';
import type { CardRule, Placing, Step, Which } from './card-rules';
import {
  columnText,
  elementsIn,
  line,
  markupLink,
  openedBy,
  photo,
  plainButtons,
  plainLine,
  textIn,
  title,
  withoutTags,
  withZero,
} from './card-steps';
import { fillAddress, textOf } from './row-cards';
import { statusTags } from './status-tags';

const withoutMarkup = (text: string) => (text.includes('</') ? withoutTags(text) : text);

/** The text without its markup. */
export const bareText: Step = ({ item }) => void (item.text = withoutMarkup(textIn(item)));

/** Status words beside those that the card has, without the brackets or the markup around them. */
export const wrappedStatus: Step = ({ card, item, page }) => {
  for (const { text, className } of statusTags(textIn(item), (word) => page.testStatus(word))) {
    const word = withoutMarkup(text);
    if (text) card.status.push({ text: word.includes('【') ? word.slice(1, -1) : word, className });
  }
  return true;
};

/** A button whose column says in which rows there is one, and what it is called. */
export const columnButton =
  (columnOf: (placing: Placing) => ColumnHeader = ({ column = {} }) => column): Step =>
  (placing) => {
    const { card, item, cell } = placing;
    const column = columnOf(placing);
    const text = columnText(column, cell, item);
    const url = column.mobileui?.linkurl;
    if (text) card.buttons.push({ caption: item.caption, text: t(text), url: url && fillAddress(url, cell) });
    return true;
  };

/** The place of the button with which work is reported: that of its column, and on most lists of its caption. */
const REPORT = 2;
const reportButton = columnButton(({ card }) => card.sourceData.cols[REPORT] as ColumnHeader);

interface Heads {
  titles?: string[];
  states?: string[];
  report?: Which;
}

/** What links a card to a page, or says whose it is. */
export const titled = (...words: string[]): CardRule => [
  { caption: ['Subject', ...words] },
  markupLink,
  bareText,
  title,
];

/** What stands around the lines of a card. */
export const headRules = ({
  titles = ['主题', '添加人'],
  states = ['状态', 'status'],
  report = { at: REPORT },
}: Heads = {}): CardRule[] => [
  [{}, withZero],
  [{ caption: '头像' }, photo],
  titled(...titles),
  [{ caption: states }, wrappedStatus],
  [{ named: 'pHuiBao', ...report }, reportButton],
];

/** Buttons that the cell holds as input elements, each with its label and address. */
export const inputButtons: Step = ({ card, item }) => {
  for (const element of elementsIn(textIn(item), '[url], [value]')) {
    const [text, url] = ['value', 'url'].map((name) => element.getAttribute(name) ?? undefined);
    card.buttons.push({ text, url });
  }
  return true;
};

/** Buttons that the cell holds as links. */
export const linkButtons: Step = ({ card, item }) => {
  for (const link of elementsIn(textIn(item), 'a')) {
    const text = withoutTags(link.innerHTML)
      .replace(/&nbsp;/g, ' ')
      .trim();
    card.buttons.push({ text, url: openedBy(link) });
  }
  return true;
};

/** Buttons in either form: as JSON text, or as links. */
export const anyButtons: Step = (placing) =>
  (Array.isArray(parseJson(placing.item.text)) ? plainButtons : linkButtons)(placing);

/** The second tab, where it shows what waits for an approval. */
export const waitsForApproval = ({ page }: Pick<Placing, 'page'>): boolean =>
  page.groupIndex === 1 && Boolean(page.groups?.[1]?.url?.includes('sp='));

export const approver: Step = ({ card, cell }) =>
  card.fields.push({ caption: t('当前审批人'), text: withoutTags(textOf(cell('extBtn'))) }) > 0;

/** The buttons of a row. Where it waits for an approval, who gives that stands there instead. */
export const ownButtons =
  (buttons: Step, waiting: Step = approver): Step =>
  (placing) => {
    const columns = placing.card.sourceData.cols as ColumnHeader[];
    const column = columns.find(({ dbname }) => dbname === 'extBtn');
    if (!column) return true;
    if (column.dbtype !== 'none') return plainLine(placing);
    return (waitsForApproval(placing) ? waiting : buttons)(placing);
  };

const progress: Step = ({ item }) => {
  const number = leadingNumber(textIn(item));
  if (!Number.isNaN(number)) item.text = fixedDecimals(number, 2);
};

/** The cells of the columns that the text names. Of a name that letters or numbers follow, the longest counts. */
const namedCells: Step = ({ item, cell }) => {
  const named = (text: string) => {
    for (let end = text.length; end > 0; end--) {
      const found = cell(text.slice(0, end));
      if (found !== undefined) return textOf(found) + text.slice(end);
    }
    return undefined;
  };
  item.text = fillTemplate(textIn(item), named, { placeholders: ['@name'], once: true });
};

/** What is said on the lines of a card, as it stands in its cells. */
export const plainLineRules: CardRule[] = [
  [{ when: ({ item }) => textIn(item).includes('</') }, line],
  [{ named: '生产进度' }, progress, line],
];

/** The same, where texts may name columns. */
export const lineRules: CardRule[] = [...plainLineRules, [{}, namedCells]];

/** Construction tasks, and the plans that they belong to: how far they are, and what they take. */
import type { CardRule, Placing, Step } from '@/cards/card-rules';
import {
  furtherStatus,
  hidden,
  line,
  ownLink,
  plainLine,
  textIn,
  titleWith,
  withZero,
} from '@/cards/card-steps';
import { textOf } from '@/cards/row-cards';
import type { ColumnHeader } from '@/shell/page-document';

/** These lists write the addresses of their rows with a slash before them for each column that they name. */
export const slashedLink: CardRule = [
  { at: 0 },
  ({ card: { sourceData } }) => {
    const [first] = sourceData.cols as ColumnHeader[];
    const names = first?.mobileui?.linkurl?.match(/\{@\w+\}/g) ?? [];
    if (sourceData.url) sourceData.url = '/'.repeat(names.length) + sourceData.url;
  },
];

export const shareIn = (text: string): number => Number(text.split('%')[0]);

/** A bar is full at 100 percent; the number beside it may be higher. */
const progress: Step = ({ card, item: { caption }, value }) => {
  const share = shareIn(textOf(value));
  const isNumber = !Number.isNaN(share);
  return (
    card.fields.push({
      caption,
      text: '',
      uitype: 'progress',
      progress: isNumber ? Math.min(100, share) : 0,
      progressText: isNumber ? Bill.FormatRound(share, Bill.dot.ratebit ?? 0) : '0',
    }) > 0
  );
};

/** Writes the number in a cell with its decimals. */
type Format = (text: string, column: ColumnHeader) => string | number;

export const withPagePlaces: Format = (text) => Bill.FormatRound(text, Bill.dot.number ?? 0);

export const withColumnPlaces: Format = (text, column) =>
  Bill.isSupportFormatNumber(column) ? Bill.FormatDecimalStr(column, text) : text;

export const asItCame: Format = (text) => text;

/** A number with the unit that its row names. */
export const inUnitOfRow =
  (format: Format): Step =>
  ({ item, value, column = {}, cell }) => {
    const unit = column.unit ? ` ${textOf(cell(column.unit.replace('@', '')))}` : '';
    item.text = `${format(textOf(value), column)}${unit}`;
  };

export const inOwnUnit =
  (format: Format): Step =>
  ({ item, value, column = {} }) =>
    void (item.text = `${format(textOf(value), column)} ${column.unit ?? ''}`);

export const isFilled = ({ item }: Placing): boolean => textIn(item) !== '';

/** `buttons` makes the buttons of a row; a row without any has an empty line in their place. */
export const taskRules = (buttons: Step, format: Format): CardRule[] => [
  slashedLink,
  [{ column: 'title' }, titleWith('LeaderName')],
  [{ column: 'LeaderName' }, hidden],
  [{ column: ['MaterialOrderStatus', 'AcceptanceStatus', 'ApprovalStatus'] }, withZero, furtherStatus],
  [{ column: 'progress' }, progress],
  [{ column: 'op', when: isFilled }, buttons],
  [{ column: 'Workload' }, inUnitOfRow(format), plainLine],
  [{ column: 'Manpower' }, inOwnUnit(format), plainLine],
  [{}, ownLink, line],
];

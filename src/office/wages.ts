/** How the cards of the wage list are made. */
import type { CardRule, Step } from '@/cards/card-rules';
import { line, textIn, title, withoutMarkup, withZero } from '@/cards/card-steps';
import { cardsBy, type MakeCards } from '@/cards/list-script';

/** A number with two decimals; nothing for a text that doesn't begin with one. */
export function toDecimal(text: string): string | undefined {
  const number = parseFloat(text);
  if (!Number.isFinite(number)) return undefined;
  const [whole, decimals = ''] = String(Math.round(number * 100) / 100).split('.');
  return `${whole}.${decimals.padEnd(2, '0')}`;
}

const isDecimal = (text: string) => /^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/.test(text);

const money: Step = ({ item }) => {
  const text = textIn(item);
  if (isDecimal(text)) item.text = toDecimal(text) ?? text;
};

/** The caption says of a column that it isn't shown. */
const shownCaption: Step = ({ item }) => {
  item.caption = item.caption?.replace('hidden', '');
  return !item.caption;
};

const rules: CardRule[] = [
  [{}, withZero],
  [{ column: 0 }, withoutMarkup, title],
  [{}, shownCaption, money, line],
];

/** The captions at these places name the column that they show in another way than the others. */
const apart = [2, 4];

export const wageCards: MakeCards = (answer, page) => {
  if (!('headers' in answer)) return undefined;
  const captions = answer.vheaders?.[0] ?? [];
  const shown = captions.map((caption, place) =>
    apart.includes(place) ? { ...caption, colindex: caption.vindex ?? caption.colindex } : caption,
  );
  return cardsBy(rules)({ ...answer, vheaders: [shown] }, page);
};

/** Amounts as short texts with the unit words of the user's language. */
import { NumberToFixed, withThousands } from '@/document/numbers';
import { t } from '@/shell/language';
import { parseJson } from '@/shell/json';
import type { LanguageObject } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

declare global {
  interface Window {
    /** An amount as a short text: from 10,000 on with a unit word, and with exactly `places` decimals. */
    bigNumberTransform(value: number | string, places?: number): string;
    /** The text of a number with thousands separators. */
    format(value: number | string): string;
  }
}

const TEN_THOUSAND = 1e4;
const HUNDRED_MILLION = 1e8;

const units: [from: number, word: string][] = [
  [1e12, '万亿'],
  [HUNDRED_MILLION, '亿'],
  [TEN_THOUSAND, '万'],
];

/** English pages count in thousands where Chinese ones count in ten thousands. */
function isEnglish(): boolean {
  const language = windowDocument()?.language;
  const read = typeof language === 'string' ? parseJson<LanguageObject>(language) : language;
  return read?.languageType === 'en';
}

export const format = withThousands;

export function bigNumberTransform(value: number | string, places = 2): string {
  const number = Number(value);
  const unit = units.find(([from]) => number >= from);
  if (!unit) return format(NumberToFixed(number, 2, true));
  const [size, word] = unit;
  return format(NumberToFixed((isEnglish() ? number * 10 : number) / size, places)) + t(word);
}

/** What amounts come to, as a short text. */
export const totalText = (amounts: number[]) =>
  bigNumberTransform(amounts.reduce((sum, amount) => sum + amount, 0));

/** The label of a tick on a value axis, which is cut and not rounded. */
export function axisText(value: number): string {
  const cut = (size: number) => Math.floor(value / size);
  if (value < TEN_THOUSAND) return String(value);
  if (value >= HUNDRED_MILLION) return cut(HUNDRED_MILLION / 10) / 10 + t('亿');
  const isLong = value >= TEN_THOUSAND * 10;
  if (isEnglish()) return (isLong ? cut(TEN_THOUSAND) * 10 : cut(TEN_THOUSAND / 10)) + t('万');
  return (isLong ? cut(TEN_THOUSAND) : cut(TEN_THOUSAND / 10) / 10) + t('万');
}

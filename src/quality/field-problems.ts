/** What keeps the fields of an inspection from being saved, as the user reads it; empty where nothing does. */
import { isEmpty, isSet } from '@/document/values';
import { phrase, t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

export const whatIsMissing = ({ uitype, title, notnull, value, text }: Field): string => {
  // Servers write a box that isn't ticked as false.
  const isNothing = isEmpty(value) || (value as unknown) === false;
  const isMissing = isNothing || (uitype === 'selectbox' && isEmpty(text));
  return isSet(notnull) && isMissing ? phrase(title, t('不可为空')) : '';
};

/** Columns whose numbers may not be negative, or have to be more than nothing, say so with these minimums. */
const NOT_NEGATIVE = -0.00000001;
const POSITIVE = 0.00000001;

export function whatIsTooLittle({ uitype, title, notnull, min, value }: Field): string {
  if (!isSet(notnull) || uitype !== 'numberbox') return '';
  if (Number(min) === NOT_NEGATIVE && Number(value) < 0) return phrase(title, t('不允许录入负数'));
  const isNothing = Number(min) === POSITIVE && !(Number(value) > 0);
  return isNothing ? phrase(title, `${t('不可低于下限，下限为')}${t('：')}0`) : '';
}

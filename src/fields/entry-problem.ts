import { fieldNamed } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { phrase, t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { timeOf } from './date-picker';

const ends = ['StartDate', 'EndDate'];

/** Whether a field is the first or the last day of its form. */
export const isPeriodEnd = ({ dbname = '' }: Field) => ends.includes(dbname);

/** What keeps a required field from being posted, in words. Only some kinds of fields have a say. */
export function problemOf(field: Field, fields: Field[]): string {
  const { uitype = '', title, visible, value, text } = field;
  if (uitype === 'datebox') return (isPeriodEnd(field) && problemOfDates(fields)) || '';
  const mayBeText = ['textbox', 'linkbox', 'ratebitbox'].includes(uitype);
  const isAsked = mayBeText || ['selectbox', 'textarea'].includes(uitype);
  const isMissing = isEmpty(value) && !(mayBeText && !isEmpty(text));
  return isAsked && isSet(visible) && isMissing ? phrase(title, t('不可为空')) : '';
}

/** What is wrong with the first and the last day of a form, in words. */
export function problemOfDates(fields: Field[]): string | undefined {
  const [start, end] = ends.map((name) => fieldNamed(fields, name));
  const [from, to] = [timeOf(start?.value), timeOf(end?.value)];
  const isWrong = from !== undefined && to !== undefined && from > to;
  return isWrong ? phrase(start!.title, t('不能大于'), end!.title) : undefined;
}

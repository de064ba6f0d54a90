/** What an application is asked for before it is saved. The server knows which fields these are, and checks the rest. */
import { fieldNamed } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { isPeriodEnd, problemOfDates } from '@/fields/entry-problem';
import { isHidden } from '@/fields/field-control';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

/** The kind of application that says how often. */
const COUNTED = '-19';

type Test = (field: Field) => boolean;

function isMissing(field: Field, fields: Field[], isUnentered: Test): boolean {
  const { uitype = '', text, value } = field;
  // A 0 that has no text stands for nothing chosen.
  if (['linkbox', 'textbox', 'selectbox'].includes(uitype)) return isEmpty(text) && !isSet(value);
  const isCounted = uitype === 'intbox' && String(fieldNamed(fields, 'ApplyType')?.value) === COUNTED;
  return isCounted && !isHidden(field) && isUnentered(field);
}

/** The first thing that is wrong, in words. The date behind the first one of the period ends the checks. */
export function problemIn(fields: Field[], isUnentered: Test): string | undefined {
  let isPeriodRight = false;
  for (const field of fields.filter(({ notnull }) => isSet(notnull))) {
    if (isMissing(field, fields, isUnentered)) return `${field.title ?? ''}${t('不可为空')}`;
    if (field.uitype !== 'datebox') continue;
    const problem = isPeriodEnd(field) ? problemOfDates(fields) : undefined;
    if (problem || isPeriodRight) return problem;
    isPeriodRight = isPeriodEnd(field);
  }
  return undefined;
}

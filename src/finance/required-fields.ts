/** What applications and loans ask for before they are saved. */
import { isEmpty, isSet } from '@/document/values';
import { timeOf } from '@/fields/date-picker';
import { isHidden } from '@/fields/field-control';
import { t } from '@/shell/language';
import type { Field, Group } from '@/shell/page-document';

/** What must not be empty in a required field, by its kind. Other kinds have no say. */
export type RequiredMembers = Record<string, 'text' | 'value' | undefined>;

export const requiredMembers: RequiredMembers = {
  text: 'text',
  textbox: 'text',
  linkbox: 'text',
  select: 'value',
  selectbox: 'value',
  textarea: 'value',
};

/** The older server interface tells fields apart by their `type`. */
export const olderKind = ({ type, uitype = '' }: Field): string => type || uitype;

const START = 'StartDate';
const END = 'EndDate';
/** The field holds the beginning or the end of a period. */
export const isPeriodEnd = ({ dbname = '' }: Field): boolean => [START, END].includes(dbname);

/** What is wrong with the dates of a form, in words. */
export function problemOfDates(group: Pick<Group, 'fields'> | undefined): string | undefined {
  const [start, end] = [START, END].map((name) => group?.fields.find(({ dbname }) => dbname === name));
  const isLate = Number(timeOf(start?.value)) > Number(timeOf(end?.value));
  return isLate ? `${start!.title ?? ''}${t('不能大于')}${end!.title ?? ''}` : undefined;
}

/** The first thing that is wrong with a form, in words; nothing when it may be saved. */
export function problemIn(groups: Group[], members = requiredMembers): string | undefined {
  let areDatesRight = false;
  for (const group of groups) {
    for (const field of group.fields) {
      const kind = olderKind(field);
      if (!isSet(field.notnull)) continue;
      // Up to the dates, fields are also asked for that aren't on the screen. Servers know this.
      if (areDatesRight && (isHidden(field) || !isSet(group.visible))) continue;
      if (kind === 'datebox') {
        if (areDatesRight || !isPeriodEnd(field)) continue;
        const problem = problemOfDates(groups[0]);
        if (problem) return problem;
        areDatesRight = true;
      }
      const member = members[kind];
      if (member && isEmpty(field[member])) {
        return `${(field.title || field.caption || '').replace(/\s/g, '')}${t('不可为空')}`;
      }
    }
  }
  return undefined;
}

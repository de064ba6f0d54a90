/** What applications and loans ask for before they are saved. */
import { isEmpty, isSet } from '@/document/values';
import { isPeriodEnd, problemOfDates } from '@/fields/entry-problem';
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
        const problem = problemOfDates(groups[0]?.fields ?? []);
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

/** Forms that are posted field by field, with no lists among them: what they start with, post and take from answers. */
import { changed, idOrDbname, mergeAnswer } from '@/document/answer-merge';
import { asRecord, type BillValues, layoutOf, nameOf } from '@/document/bill-values';
import { fieldNamed, fieldsOf, linkTitles } from '@/document/form-fields';
import { decimalText } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import { chosen } from '@/editor/form-renewal';
import { keepField } from '@/editor/kept-fields';
import { isNothing } from '@/fields/input-control';
import { t } from '@/shell/language';
import type { BillRecord, CallbackRecord, Field, Group, GroupLayout } from '@/shell/page-document';

/** What a field posts. A number goes as text, since a plain 0 would count as empty. */
const postedValue = ({ value, text }: Field) =>
  typeof value === 'number' ? decimalText(value) : value || text || '';

/** What the form posts of these groups. */
export function plainValues(bill: BillRecord, groups = bill.groups ?? []): BillValues {
  const values: BillValues = new Map();
  for (const field of fieldsOf(groups)) values.set(nameOf(field), postedValue(field));
  const layout = groups.map((group) => layoutOf(group, ({ visible }) => isSet(visible)));
  values.set('__uilayout', JSON.stringify(layout)).set('__billuiinfo', JSON.stringify(bill.ui));
  return asRecord(values);
}

/** Each group has its title above it, whatever the document says of that. */
export function showTitles(groups: Group[] = []): void {
  for (const group of groups) group.ui = { ...group.ui, titlebarvisible: 1 };
}

// Answers to changes

function completed(made: Field, old: Field): Field {
  const { children, value, defvalue } = made;
  const field: Field = { ...made, text: '', ...chosen(made) };
  if (children) field.children = children.map((child) => ({ ...child, ...chosen(child) }));
  if (['linkbox', 'selectbox'].includes(made.uitype ?? '')) return field;
  // A file that is on its way to the server isn't known there yet.
  const keepsFile = old.dbname === 'FileID' && isEmpty(value);
  if (isNothing(value)) field.value = (keepsFile && old.value) || (isEmpty(defvalue) ? value : defvalue);
  // A plain 0 would count as no text.
  if (!isEmpty(field.value)) field.text = postedValue(field);
  return field;
}

/** The subject of the inspection. A hidden field keeps the one that the server knows. */
function keepSubject(groups: Group[], made: Field | undefined): void {
  if (made?.title !== t('质检主题')) return;
  for (const field of fieldsOf(groups)) {
    if (field.dbname !== 'oldtitle' || field.title !== 'oldtitle') continue;
    Object.assign(field, { value: made.value, text: made.text });
  }
}

/** The groups of a form with an answer taken in: group by group, each field in the place of the one of its name. */
export function renewedGroups(groups: Group[], { newbill, layouts }: CallbackRecord): Group[] {
  const made = newbill?.groups ?? [];
  const renewed = groups.map((group, place) => {
    const fields = made[place]?.fields;
    if (!fields) return group;
    const renew = (old: Field) => {
      const field = old.dbname ? fieldNamed(fields, old.dbname) : undefined;
      return field ? keepField(old, completed(field, old)) : old;
    };
    return { ...group, fields: group.fields.map(renew) };
  });
  if (fieldNamed(fieldsOf(made), 'title')) keepSubject(renewed, fieldNamed(fieldsOf(renewed), 'title'));
  return withLayout(renewed, layouts);
}

/** The groups with what a layout says of the field in each place. */
export function withLayout(groups: Group[], layouts: GroupLayout[] = []): Group[] {
  return mergeAnswer(
    groups,
    { layouts },
    {
      group: (group) => group,
      field(field, { here }) {
        if (!here || idOrDbname(here) !== idOrDbname(field)) return field;
        const changes: Record<string, unknown> = { visible: here.nshow };
        for (const { n, v } of here.newattributes ?? []) {
          changes[n] = v;
          if (n === 'value') changes.text = v;
        }
        if (field.dbname === 'Inspector' && field.links?.length) changes.text = linkTitles(field);
        return changed(field, changes);
      },
    },
  );
}

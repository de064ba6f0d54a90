/** Another way to take an answer into a form, which private scripts choose. */
import { namesakes } from '@/document/answer-merge';
import type { Field, Group, PageDocument } from '@/shell/page-document';
import { keepsPlace } from '@/shell/tidy-document';

/** The fields that the server has made anew, in the groups in which they stand already. Nothing else changes. */
export function dealCallbackData(_page: PageRoot, answer: PageDocument, groups: Group[]): Group[] {
  const { callback, bill } = answer.body;
  const renewed = (callback ? callback.newbill?.groups : bill?.groups) ?? [];
  return Bill.FieldUpdate(answer, groups).map((group, place) => {
    const fields = (renewed[place]?.fields ?? []).filter((field) => !keepsPlace(field));
    const made = namesakes(fields);
    // A form may have gaps among its fields.
    const newest = (field?: Field) => (field && made(field)) ?? field;
    return group.fields ? { ...group, fields: group.fields.map(newest) as Field[] } : group;
  });
}

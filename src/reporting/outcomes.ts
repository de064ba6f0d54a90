/** What follows from a choice: the server may say something to the user, and bring fields and groups anew. */
import { fieldsOf } from '@/document/form-fields';
import { isEmpty, isSet } from '@/document/values';
import { keepField } from '@/editor/kept-fields';
import { tryLiteral } from '@/shell/literals';
import type { CallbackRecord, Field, FieldLayout, Group } from '@/shell/page-document';

const QUOTED = /"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'/;

/** What the server has to say to the user beside the changes that it answers. It may be declared before the call. */
export function showNotice(script = ''): void {
  const [, given] = /ui\.toast\(([^]*)/.exec(script) ?? [];
  if (given === undefined) return;
  const [notice] = QUOTED.exec(/^\s*["']/.test(given) ? given : script) ?? [];
  if (notice) ui.toast(tryLiteral(notice));
}

/** Takes an answer into the groups of a form. A field that the server marks as updated brings its whole group anew. */
export function renewGroups(groups: Group[], { layouts, newbill }: CallbackRecord, take = takeLayout): void {
  const renewed = new Set<Group>();
  for (const layout of fieldsOf(layouts)) {
    const isNamed = ({ dbname }: Field) => dbname === layout.dbname;
    for (const field of fieldsOf(groups).filter(isNamed)) take(field, layout);
    const made = isSet(layout.updated) && newbill?.groups?.find(({ fields }) => fields.some(isNamed));
    const place = groups.findIndex(({ fields }) => fields.some(isNamed));
    if (!made || place < 0 || renewed.has(made)) continue;
    renewed.add(made);
    groups[place] = renewGroup(groups[place]!, made);
  }
}

export function takeLayout(field: Field, { nshow, newattributes }: FieldLayout): void {
  const [{ n, v } = {}] = newattributes ?? [];
  if (n === 'display') field.display = String(v);
  else if (n !== undefined) {
    field.text = field.value = v as Field['value'];
    // What was missing is there now.
    if (!isEmpty(v)) field.hint = '';
  }
  if (nshow !== undefined) field.nshow = nshow;
}

function renewGroup(own: Group, made: Group): Group {
  const before = new Map(own.fields.map((field) => [field.dbname, field]));
  const renew = (field: Field) => (field.listview ? field : keepField(before.get(field.dbname), field));
  return { ...made, fields: made.fields.map(renew) };
}

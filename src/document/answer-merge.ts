/**
 * Takes the server's answer to a change into a form.
 *
 * An answer holds a layout, which says of the form's groups and fields what is shown and what has changed, and
 * the groups as the server made them anew. Each kind of callback has its own rules for what of that counts.
 * The result has new records only where something changed; the rest is shared with the form, so components
 * keep what is being typed, and a list view stays joined with its rows and cards.
 */
import type { CallbackRecord, Field, FieldLayout, Group, GroupLayout } from '@/shell/page-document';
import { keepsPlace } from '@/shell/tidy-document';
import { fieldsOf } from './form-fields';

/** What an answer says about one group or field of the form. Of several of one name, the last counts. */
export interface Answered<Entry, Renewed> {
  /** The layout's entry at the same place. */
  here?: Entry;
  /** The layout's entry of the same name. */
  named?: Entry;
  /** The record of the same name that the server made anew. */
  renewed?: Renewed;
}

export interface Place {
  group: number;
  field: number;
}

export interface MergeRules {
  /** The name that an entry of the layout gives; everything else goes by its `dbname`. */
  entryName?(entry: Named): string | undefined;
  /** What becomes of a group; nothing removes it. */
  group(group: Group, answered: Answered<GroupLayout, Group>): Group | undefined;
  /** What becomes of a field; nothing removes it. */
  field(field: Field, answered: Answered<FieldLayout, Field>, place: Place): Field | undefined;
}

export interface Named {
  id?: string;
  dbname?: string;
}

const dbname = (record: Named) => record.dbname;

export const idOrDbname = (record: Named) => record.id || record.dbname;

const nameOrTitle = (field: Field) => idOrDbname(field) || field.title;

/** Finds the last field that has the name of another. Those without a name are told apart by their titles. */
export function namesakes(fields: Field[]): (field: Field) => Field | undefined {
  const found = new Map(fields.map((field) => [nameOrTitle(field), field]));
  return (field) => (nameOrTitle(field) ? found.get(nameOrTitle(field)) : undefined);
}

export function mergeAnswer(
  groups: Group[],
  answer: CallbackRecord,
  { entryName = dbname, group: takeGroup, field: takeField }: MergeRules,
): Group[] {
  const layouts = answer.layouts ?? [];
  const renewed = answer.newbill?.groups ?? [];
  const groupEntry = finder(layouts, entryName);
  const fieldEntry = finder(fieldsOf(layouts), entryName);
  const newGroup = finder(renewed, dbname);
  const newField = finder(fieldsOf(renewed), dbname);

  return present(groups, (old, g) => {
    const here = saidIn(layouts, g);
    const group = takeGroup(old, { here, named: groupEntry(old), renewed: newGroup(old) });
    if (!group?.fields) return group;
    const fields = present(group.fields, (field, f) => {
      const answered = { here: saidIn(here?.fields, f), named: fieldEntry(field), renewed: newField(field) };
      return takeField(field, answered, { group: g, field: f });
    });
    const isSame =
      fields.length === group.fields.length && fields.every((field, f) => field === group.fields[f]);
    return isSame ? group : { ...group, fields };
  });
}

/** The record with the changes; the record itself when they change nothing. */
export function changed<T extends object>(record: T, changes: Partial<T>): T {
  const names = Object.keys(changes) as (keyof T)[];
  return names.every((name) => record[name] === changes[name]) ? record : { ...record, ...changes };
}

/** What a list says of a place; a record may only keep it. */
function saidIn<T extends object>(list: T[] | undefined, place: number): T | undefined {
  const record = list?.[place];
  return record && keepsPlace(record) ? undefined : record;
}

function present<T>(list: T[], take: (item: T, place: number) => T | undefined): T[] {
  return list.map(take).filter((item): item is T => item !== undefined);
}

/** Finds the record whose name is the `dbname` of another. */
function finder<T extends Named>(records: T[], nameOf: (record: T) => string | undefined) {
  const found = new Map(records.map((record) => [nameOf(record), record]));
  return (record: Named) => (record.dbname ? found.get(record.dbname) : undefined);
}

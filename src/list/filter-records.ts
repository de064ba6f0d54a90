/** The conditions of the filter sheet: how each kind starts, and what it adds to the filter. */
import { isEmpty } from '@/document/values';
import { parseJson } from '@/shell/json';
import type { Field } from '@/shell/page-document';
import type { Condition } from './report-query';

/** A condition: what the server says about it, and what the user has set. */
export interface FilterRecord extends Field {
  /** "date", "datetime" or "number" for the bounds of a range. */
  uiskin?: string;
  /** The ticked values. */
  selVal?: (string | number)[];
  startV?: string;
  endV?: string;
  /** The names of what was picked, by their values. */
  names?: Record<string, string>;
}

/** What the conditions are set to, by their keys. */
export type FilterMap = Record<string, unknown>;

type FilterKind =
  | 'filter-date-box'
  | 'filter-link-box'
  | 'filter-range-box'
  | 'filter-check'
  | 'filter-text'
  | 'filter-select'
  | 'filter-radiosearch'
  | 'radio-group-check';

const components: Record<string, FilterKind | undefined> = {
  dates: 'filter-date-box',
  rangefield: 'filter-date-box',
  datetimes: 'filter-date-box',
  source: 'filter-link-box',
  linkbox: 'filter-link-box',
  rangebox: 'filter-range-box',
  check: 'filter-check',
  checkboxs: 'filter-check',
  text: 'filter-text',
  textbox: 'filter-text',
  select: 'filter-select',
  selectbox: 'filter-select',
  radiosearch: 'filter-radiosearch',
  radioboxs: 'radio-group-check',
};

/** The component that edits a condition. */
export const filterComponent = ({ type, uitype }: Field) => components[type || uitype || ''];

export const filterKey = ({ id, dbname }: Field) => id || dbname || '';

interface FilterGroup {
  types: string[];
  uitypes: string[];
  reset(record: FilterRecord): void;
  /** What goes into the filter, behind the key of the condition. */
  values(record: FilterRecord): [suffix: string, value: unknown][];
  /** Sets the condition to a value as it is posted. */
  take(record: FilterRecord, posted: string): void;
}

/** Those of the values that the condition offers; all of them where it has no options. */
const offered = ({ source }: FilterRecord, values: unknown[]) =>
  source?.options?.map(({ v }) => v).filter((v) => values.some((value) => String(value) === String(v))) ??
  (values as (string | number)[]);

const takeOne: FilterGroup['take'] = (record, posted) =>
  void ([record.value = ''] = offered(record, [posted]));

/** A condition belongs to the first group that has its type or its kind. Those of none add nothing. */
const groups: FilterGroup[] = [
  {
    types: ['check'],
    uitypes: ['checkboxs'],
    reset: (record) => void (record.selVal = []),
    values: ({ selVal = [] }) => [['', selVal.join(',')]],
    take: (record, posted) => void (record.selVal = offered(record, posted.split(','))),
  },
  {
    types: ['text', 'select', 'source'],
    uitypes: ['textbox', 'linkbox', 'selectbox'],
    reset: (record) => void (record.value = ''),
    values: ({ value }) => [['', value]],
    take: takeOne,
  },
  {
    types: ['dates', 'rangebox', 'datetimes'],
    uitypes: ['rangefield'],
    reset: (record) => void Object.assign(record, defaultRange(record)),
    values: ({ startV, endV }) => [
      ['_0', startV],
      ['_1', endV],
    ],
    take: (record, posted) => void ([record.startV = '', record.endV = ''] = posted.split(',')),
  },
  {
    types: [],
    uitypes: ['radioboxs'],
    reset: (record) => void (record.value = record.defvalue),
    values: ({ value }) => [['', value]],
    take: takeOne,
  },
];

const groupOf = ({ type = '', uitype = '' }: Field) =>
  groups.find(({ types, uitypes }) => types.includes(type) || uitypes.includes(uitype));

/** The range that a condition starts with; two empty texts for none. */
export function defaultRange(record: FilterRecord): Required<Pick<FilterRecord, 'startV' | 'endV'>> {
  const [startV, endV] = window.getRangeFieldTime(String(record.defvalue ?? ''), record);
  return { startV, endV };
}

/** One option of these is chosen from the start, where the server says which. */
const withDefault = ['filter-select', 'radio-group-check'];

export function takeDefault(record: FilterRecord): void {
  if (!isEmpty(record.value) || !withDefault.includes(filterComponent(record) ?? '')) return;
  record.value = record.defaultVal || record.defvalue || '';
}

export const resetFilter = (records: FilterRecord[]) =>
  records.forEach((record) => groupOf(record)?.reset(record));

/** Sets the conditions to a filter that is in force, as it is posted; without one, to what they start with. */
export function prepareFilter(records: FilterRecord[], filter: string | FilterMap = ''): void {
  resetFilter(records);
  records.forEach(takeDefault);
  const posted = parseJson<Condition[]>(filter) ?? [];
  for (const record of records) {
    const value =
      typeof filter === 'string'
        ? posted.find(({ n }) => n === record.dbname)?.v
        : filterText(record, filter);
    if (value !== undefined) groupOf(record)?.take(record, String(value ?? ''));
  }
}

// Conditions that come anew while the user sets them

/** What the user sets of a condition. */
export type FilterEntry = Pick<FilterRecord, 'value' | 'selVal' | 'startV' | 'endV'>;

export const entryOf = ({ value, selVal, startV, endV }: FilterRecord): FilterEntry => ({
  value,
  selVal,
  startV,
  endV,
});

/** Sets a condition to what the user had entered. An option that it no longer offers isn't chosen. */
export function takeEntry(record: FilterRecord, { value, selVal = [], startV, endV }: FilterEntry): void {
  const [chosen = isEmpty(value) ? value : record.value] = offered(record, [value]);
  Object.assign(record, { value: chosen, selVal: offered(record, selVal), startV, endV });
}

const nameAndKind = (record: FilterRecord) => `${filterKey(record)} ${record.type || record.uitype}`;

/**
 * The conditions as the server has made them anew. One that was there before keeps its record, and with it its
 * component: whoever is typing into it goes on.
 */
export function renewConditions(old: FilterRecord[], made: FilterRecord[]): FilterRecord[] {
  const before = new Map(old.map((record) => [nameAndKind(record), record]));
  return made.map((record) => {
    const key = nameAndKind(record);
    const known = before.get(key);
    if (!known) return record;
    before.delete(key);
    const { names, isSetUp } = known;
    const renewed = { ...record, ...entryOf(known), names, isSetUp };
    for (const name of Object.keys(known)) delete known[name as keyof FilterRecord];
    return Object.assign(known, renewed);
  });
}

/** What the conditions are set to, in their order. */
export function filterMap(records: FilterRecord[]): FilterMap {
  const map: FilterMap = {};
  for (const record of records) {
    for (const [suffix, value] of groupOf(record)?.values(record) ?? [])
      map[filterKey(record) + suffix] = value;
  }
  return map;
}

export const isRange = (record: FilterRecord) =>
  record.drformat === 'range' || Boolean(groupOf(record)?.types.includes('rangebox'));

/** The text that a condition is posted as: that of a range holds both bounds, and nothing set is the default. */
export function filterText(record: FilterRecord, map: FilterMap): string {
  const { dbname = '', defvalue } = record;
  // The map goes by the names of the fields, or else by their ids.
  const value = (suffix: string) => String(map[dbname + suffix] ?? map[filterKey(record) + suffix] ?? '');
  return isRange(record) ? `${value('_0')},${value('_1')}` : value('') || String(defvalue ?? '');
}

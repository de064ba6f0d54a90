/** What the lists of stock forms show beyond what the server asks for, before cards are made of them. */
import { titleHolds } from '@/document/titles';
import { evaluate, unknownName } from '@/document/expressions';
import { plainCell } from '@/document/cells';
import { quotedColumn, withReferences } from '@/editor/card-columns';
import type { Cell, ColumnHeader, Field, Group, ListView } from '@/shell/page-document';

/** Groups with other lists in them; whatever doesn't change stays as it is, so that cards find their rows. */
const changeLists = (
  groups: Group[],
  change: (list: ListView, field: Field, group: Group) => ListView,
): Group[] =>
  groups.map((group) => ({
    ...group,
    fields: (group.fields ?? []).map((field) =>
      field.listview?.headers ? { ...field, listview: change(field.listview, field, group) } : field,
    ),
  }));

/** How cards show a column whatever the server says of it. */
export interface ShownColumn {
  /** Where it is added to those that the server asks for. */
  place?: 'last' | 'beforeDevice';
  /** A caption with its title doesn't say that it is shown: another column may have that, or a larger screen. */
  ignoresCaptions?: boolean;
  /** Whether it can be edited, where that isn't left to the server. */
  display?: string;
}

/** Shows columns on each card. The code of a device stays last, and so do the other columns that belong to it. */
export function showColumns(
  groups: Group[],
  shows: (header: ColumnHeader) => ShownColumn | undefined,
  deviceColumns = ['UDI'],
): Group[] {
  return changeLists(groups, (list, field, group) => {
    if (group.fields[0] !== field) return list;
    const isShown = (name: string) =>
      list.headers.some(({ dbname, display }) => dbname === name && display !== 'hidden');
    const last = isShown('UDI') ? deviceColumns.filter(isShown).length : 0;
    const showmaps = [...(list.showmaps ?? [])];
    const [first, ...more] = list.vheaders ?? [];
    const captions = [...(first ?? [])];
    const headers = list.headers.map((header, place) => {
      const shown = shows(header);
      if (!shown) return header;
      const { title: text, display } = header;
      // Cards may be made of the same list again.
      const isCaptioned = !shown.ignoresCaptions && text && captions.some((caption) => caption.text === text);
      const isThere = showmaps.includes(place) || isCaptioned;
      if (shown.place && !isThere) {
        const after = shown.place === 'last' ? 0 : last;
        showmaps.splice(showmaps.length - after, 0, place);
        captions.splice(captions.length - after, 0, { text, colindex: place, vindex: more.length + 2 });
      }
      return { ...header, visible: true, display: shown.display ?? display };
    });
    return { ...list, headers, showmaps, vheaders: [captions, ...more] } as ListView;
  });
}

/** Batch and serial number. */
const marks = ['ph', 'xlh'];

/** Has batch and serial number entered on each card. */
export const showMarks = (groups: Group[], deviceColumns?: string[]): Group[] =>
  showColumns(
    groups,
    ({ dbname = '' }) =>
      marks.includes(dbname)
        ? { place: 'beforeDevice', ignoresCaptions: true, display: 'editable' }
        : undefined,
    deviceColumns,
  );

const detailLists = ['kuinlist', 'kuoutlist', 'Scanflist'];

const isDetails = ({ uitype, dbname = '' }: Field, group: Group) =>
  uitype === 'listview' && (titleHolds(group.title, '明细') || detailLists.includes(dbname));

/** Which attributes of a row the server's conditions look at, and which columns they leave alone. */
export interface DisplayRules {
  names: string[];
  fixed?: string[];
  /** A condition also holds for lists without one of the attributes, which then equals nothing. */
  knowsAbsent?: boolean;
  /** Columns that are never shown. Where these are named, conditions hide columns too. */
  hides?: string[];
}

/**
 * Decides whether columns can be edited, as the last row has it: the page of a line learns it from the columns. Cards
 * ask for their own rows. Gives nothing for a list without rows.
 */
export function decideDisplays(groups: Group[], rules: DisplayRules): Group[] | undefined {
  const details = groups.flatMap((group) =>
    (group.fields ?? []).filter((field) => isDetails(field, group)),
  )[0];
  const rows = details?.listview?.rows;
  if (!rows?.length) return undefined;
  return changeLists(groups, (list, field) => {
    if (field !== details) return list;
    const headers = list.headers.map((header) => {
      const display = displayOf(header, list, rules);
      const isHidden = rules.hides?.includes(header.dbname ?? '') || (rules.hides && display === 'none');
      return { ...header, ...(display !== undefined && { display }), ...(isHidden && { visible: false }) };
    });
    return { ...list, headers };
  });
}

/** What the last condition of a column comes to in the last row for which it can be worked out. */
function displayOf(
  { dbname = '', dynattributes = [] }: ColumnHeader,
  list: ListView,
  { names, fixed = [], knowsAbsent }: DisplayRules,
): string | undefined {
  const conditions = fixed.includes(dbname) ? [] : dynattributes.filter(({ n }) => n === 'display');
  const condition = conditions[conditions.length - 1]?.v;
  if (!condition) return undefined;
  const columns = list.headers.map(({ dbname }) => dbname);
  const operand = (row: Cell[]) => (reference: string) => {
    const quoted = quotedColumn(reference);
    const name = quoted ?? reference;
    if (!names.includes(name)) return unknownName(name);
    const place = columns.lastIndexOf(name);
    if (place < 0 && knowsAbsent) return undefined;
    const text = String(plainCell(row[place]) ?? '');
    if (quoted) return text;
    return text.trim() && !Number.isNaN(Number(text)) ? Number(text) : unknownName(name);
  };
  for (let place = list.rows.length - 1; place >= 0; place--) {
    const row = list.rows[place];
    const display = row && evaluate(withReferences(condition), operand(row), undefined);
    if (typeof display === 'string') return display;
  }
  return undefined;
}

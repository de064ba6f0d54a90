/**
 * Servers leave lists out of their records, or send null for what they leave out. A document is tidied once, where
 * it comes in, so that those who read it needn't think of that.
 */

const optionalLists =
  'groups layouts layers showmaps cols layout children links options sortoptions newattributes dynattributes tools commandbuttons';
const optionalTexts =
  'id dbname title caption uitype dbtype fronttext unit remark formathtml htmlattrs scripttext cmdkey url filename filepath imagesrc';
const optionalRecords = 'callback newbill';

/** What a record may lack. Readers have a default for it, which null would pass by. */
const optional = new Set(`${optionalLists} ${optionalTexts} ${optionalRecords}`.split(' '));

/**
 * A null among these records keeps its place, since layouts and tabs go by places: a record stands there that only says
 * so, and that no page draws.
 */
const placedRecords = new Set(
  'groups layouts fields children tools group sstabs searchs adsearchs headers'.split(' '),
);
/** Among these it means nothing. */
const otherRecords = new Set('cmdbuttons commandbuttons options links dynattributes'.split(' '));

/** Where records tell the place of a column. */
const columnPlaces: Record<string, string | undefined> = { headers: 'index', vheaders: 'colindex' };
/** It may be written as a text. */
const asPlace = (place: unknown) => (typeof place === 'string' && place ? Number(place) : place);

interface Placeholder {
  keepsPlace?: true;
}

const placeholder = (): Placeholder => ({ keepsPlace: true });

export const keepsPlace = (record: object): boolean => Boolean((record as Placeholder).keepsPlace);

function tidyList(list: unknown[], name: string): void {
  if (list.includes(null)) {
    if (placedRecords.has(name)) list.forEach((item, place) => (list[place] = item ?? placeholder()));
    else if (otherRecords.has(name)) list.splice(0, list.length, ...list.filter((item) => item !== null));
  }
  if (name === 'showmaps') list.forEach((item, place) => (list[place] = asPlace(item)));
  for (const item of list) tidyDocument(item, name);
}

/** Cells, among which null is one, and records that go back to the server as they came. */
const untouched = new Set(['rows', 'ui', 'extinfos']);

/** Tidies a record, or a list of them, that its document has under a name. */
export function tidyDocument(record: unknown, name = ''): void {
  if (record === null || typeof record !== 'object') return;
  if (Array.isArray(record)) return tidyList(record, name);
  const members = record as Record<string, unknown>;
  if (name === 'groups' || members.fields === null) members.fields ??= [];
  // Where these are empty, that means something else than their absence.
  for (const list of ['headers', 'cmdbuttons']) if (members[list] === null) members[list] = [];
  const column = columnPlaces[name];
  if (column && column in members) members[column] = asPlace(members[column]);
  // An expression, even where it is a mere number.
  if (name === 'dynattributes') members.v = String(members.v ?? '');
  for (const member of Object.keys(members)) {
    if (untouched.has(member)) continue;
    if (members[member] === null && optional.has(member)) delete members[member];
    else tidyDocument(members[member], member);
  }
}

/**
 * What the user has entered himself, in the fields of a form and on its lines, as the components tell in which he types and
 * chooses. What formulas have worked out or the server has brought is none of it, and takes its place.
 */
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { nameOf } from './bill-values';
import { type DetailList, findField, listsOf } from './detail-list';
import type { DetailCard } from './detail-rows';
import { labelOf, shownFields } from './form-fields';
import { withoutThousands } from './numbers';
import { isEmpty } from './values';

/** Counts what the user does that the server is asked about, such as his choices. */
let acts = 0;
export const beginAct = () => (acts += 1);
export const lastAct = () => acts;

interface Entry {
  /** The last act before it. */
  act: number;
  name: string;
  held: string;
  /** The line on which it stands, by its list and its title; and whether it is the quantity there. */
  line?: { list: string; title: string; isQuantity: boolean };
}

/** By field, and on lines by row and column. */
const entries = new Map<string, Entry>();

/** What a field holds. Numbers may be written with their decimals or without. */
export function heldIn({ value, text }: Pick<Field, 'value' | 'text'> = {}): string {
  const held = withoutThousands(isEmpty(value) ? text : value);
  return isEmpty(held) || Number.isNaN(Number(held)) ? String(held ?? '') : String(Number(held));
}

/** The user has entered what the field holds, which may stand on the card at a position. */
export function noteEntered(field: Field, position?: number): void {
  const name = nameOf(field);
  const { list, position: at } = findField(window.newApp ?? {}, field, position);
  const card = list.cards[at];
  const line = card && {
    list: nameOf(list.field),
    title: heldIn(card.infos.pName),
    isQuantity: nameOf(card.infos.pNum ?? {}) === name,
  };
  entries.set(card ? `${card.rowKey} ${name}` : name, { act: acts, name, held: heldIn(field), line });
}

/** Takes a line that was edited on a page of its own: what differs on its card by then was entered there. */
export function takeEditedLine(list: DetailList, row: string, take: () => void): void {
  const inputs = () => {
    const { infos, details = [] } = list.cards[list.position(row)] ?? {};
    return [infos?.pNum ?? {}, ...details].filter(({ display }) => display !== 'readonly');
  };
  const before = new Map(inputs().map((field) => [nameOf(field), heldIn(field)]));
  take();
  for (const field of inputs())
    if ((before.get(nameOf(field)) ?? heldIn(field)) !== heldIn(field))
      noteEntered(field, list.position(row));
}

/** The names of the form's fields in which he has entered something since an act, and be it the same as before. */
export const enteredAfter = (act: number): string[] =>
  [...entries.values()].filter((entry) => !entry.line && entry.act >= act).map(({ name }) => name);

/** Whether he has entered something in a column of a line since an act. */
export const isEnteredOn = (row: string, column: string, act = 0): boolean =>
  (entries.get(`${row} ${column}`)?.act ?? -1) >= act;

const holds = (field: Field | undefined, { name, held }: Entry) =>
  field !== undefined && nameOf(field) === name && heldIn(field) === held;

/** Whether a field of a line holds what the user has entered there, and not what follows from another entry. */
export function holdsEntry(row: string, field: Field): boolean {
  const entry = entries.get(`${row} ${nameOf(field)}`);
  return entry !== undefined && holds(field, entry);
}

/** The server may have made the lines anew: they are told by what they are about. */
const isOnLine = (entry: Entry, { infos, details }: DetailCard) =>
  [infos.pNum, ...details].some((field) => holds(field, entry)) && heldIn(infos.pName) === entry.line!.title;

/** What the user calls a list. */
export function titleOfList(field: Field): string {
  const group = window.newApp?.bill?.groups?.find(({ fields }) => fields.includes(field));
  return field.title || group?.title || t('明细');
}

/** The field or the list where something was entered, and whether it still holds that. Nothing where the user sees none. */
function lookAt(entry: Entry): { name: string; label: string; isThere: boolean } | undefined {
  const { name, line } = entry;
  if (line) {
    const list = listsOf(window.newApp ?? {}).find(({ field }) => nameOf(field) === line.list);
    const isThere = () => list!.rawCards().some((card) => isOnLine(entry, card));
    return list && { name: line.list, label: titleOfList(list.field), isThere: isThere() };
  }
  const field = shownFields(window.newApp?.bill?.groups).find((field) => nameOf(field) === name);
  return field && { name, label: labelOf(field), isThere: holds(field, entry) };
}

/**
 * Gives what tells, later on, which fields and lists have lost an entry: their labels, by their names. Quantities may be
 * left out.
 */
export function watchEntered(withQuantities = true): () => Map<string, string> {
  const watched = [...entries].filter(([, { line }]) => withQuantities || !line?.isQuantity);
  const there = watched.filter(([, entry]) => lookAt(entry)?.isThere);
  return () => {
    // What he has entered in its place himself isn't lost.
    const last = there.filter(([key, entry]) => entries.get(key) === entry);
    const now = last.flatMap(([, entry]) => lookAt(entry) ?? []);
    return new Map(now.filter(({ isThere }) => !isThere).map(({ name, label }) => [name, label]));
  };
}

/**
 * What stays when the server makes fields anew. A field that is on the screen keeps its record as long as it says the
 * same, and with it its component: an input keeps the focus, and a hint that is on its way still finds its field.
 */
import { reactive, toRaw } from 'vue';
import type { CardField, DetailCard } from '@/document/detail-rows';
import { showValue } from '@/document/line-formulas';
import { withoutThousands } from '@/document/numbers';
import { attributeNames } from '@/document/page-data';
import { isEmpty } from '@/document/values';
import type { FieldControl } from '@/fields/field-control';
import { NumberInput } from '@/fields/number-input';
import { focusedField } from '@/fields/present-fields';
import type { Field, Group } from '@/shell/page-document';

/** The groups that the server made anew, with the form's own records where nothing has changed. */
export function keepFields(old: readonly Field[], made: readonly Group[]): Group[] {
  const before = new Map(old.map((field) => [field.dbname, field]));
  const kept = (field: Field) => (field.dbname ? keepField(before.get(field.dbname), field) : field);
  return made.map((group) => ({ ...group, fields: group.fields.map(kept) }));
}

/** The field that the server made anew, or the form's own where nothing has changed. */
export function keepField(old: Field | undefined, made: Field): Field {
  const known = unlessChanged(old, made);
  // A layout has hidden or shown the old record; the new one says whether it stays so.
  if (known !== made) Object.assign(reactive(known), { visible: made.visible, nshow: made.nshow });
  return known;
}

/** A ticked card stays ticked, and a choice goes on showing its text, which a plain cell doesn't hold. */
export function keepState(old: readonly DetailCard[], made: readonly DetailCard[]): void {
  const before = new Map(old.map((card) => [card.timeStamp, toRaw(card)]));
  const focused = focusedField();
  const kept = (known: CardField | undefined, made: CardField) => {
    const isInUse = known && toRaw(known) === toRaw(focused?.datas) && known.dbname === made.dbname;
    if (!isInUse) return keepHint(known, made);
    // What follows from the field may have changed with the rest of the form.
    const { callback, visible, notnull } = made;
    const field = keepInput(focused!, made);
    Object.assign(reactive(field), { callback, visible, notnull });
    return field;
  };
  for (const card of made) {
    const known = before.get(card.timeStamp);
    if (!known) continue;
    if (known.isChecked) card.isChecked = true;
    card.details.forEach((field, place) => keepText(known.details[place], field));
    card.infos.pNum = kept(known.infos.pNum, card.infos.pNum);
    card.details = card.details.map((field, place) => kept(known.details[place], field));
  }
}

function keepText(old: CardField | undefined, made: CardField): void {
  const isChoice = made.uitype === 'linkbox' || made.uitype === 'selectbox';
  const isSame = old?.dbname === made.dbname && String(old?.value) === String(made.value);
  if (isChoice && isSame && made.text === made.value) made.text = old!.text;
}

/** How a value of the field is compared: "1,234.5" and "1234.50" are the same number. */
const readerOf = (field: Field) =>
  Bill.isSupportFormatNumber(field) ? (value: unknown) => Number(withoutThousands(value)) : String;

/** Whether a number is being typed. Whoever has only tapped into its input hasn't begun. */
export const isBeingTyped = (control?: FieldControl): control is NumberInput =>
  control instanceof NumberInput && control.isTyped && Boolean(document.activeElement?.matches('input'));

/** The input goes on. The field takes another value unless a number is being typed. */
export function keepInput(
  control: FieldControl,
  { value, text }: Pick<CardField, 'value' | 'text'>,
): CardField {
  const old: CardField = toRaw(control.datas);
  const read = readerOf(old);
  const isSame = (one: unknown, other: unknown) => read(one ?? '') === read(other ?? '');
  if (isSame(old.value, value)) return old;
  if (control instanceof NumberInput) {
    // An input that is left empty holds what its row does.
    control.beforeValue = value;
    if (isBeingTyped(control)) return old;
    if (control.digits) control.draft = String(Number(value));
  }
  Object.assign(reactive(old), { value, text, currentValue: value });
  return old;
}

/** Shows what the server says. An input that the cursor stands in stays empty, and shows that when it is left. */
export function showAnswered(field: Field, value: Field['value']): void {
  const focused = focusedField();
  if (toRaw(field) === toRaw(focused?.datas)) keepInput(focused!, { value, text: value });
  else showValue(field, value);
}

/** Other fields have no component that could lose anything, and no hint. */
function keepHint(old: CardField | undefined, made: CardField): CardField {
  return old?.eventMsgName || old?.hint ? unlessChanged(old, made) : made;
}

function unlessChanged<Record extends Field>(old: Record | undefined, made: Record): Record {
  const known = toRaw(old);
  // Of an attribute that the server has taken away, the new record doesn't tell.
  const names = [...attributeNames, ...Object.keys(made)] as (keyof Record)[];
  // Fields write numbers with their decimals; "007" is no number.
  const read = readerOf(made);
  if (!known || names.every((name) => saysTheSame(known[name], made[name], read))) return known ?? made;
  // The hint stays until the next check, its name is how the server's texts find the field, and uploads stay in sight.
  const { dbname, eventMsgName, shownFiles } = known;
  // What was missing is there now.
  const hint = isEmpty(known.value) && !isEmpty(made.value) ? undefined : known.hint;
  if (dbname === made.dbname)
    Object.assign(made, hint && { hint }, eventMsgName && { eventMsgName }, shownFiles && { shownFiles });
  return made;
}

function saysTheSame(one: unknown, other: unknown, read: (value: unknown) => unknown): boolean {
  if (one === other || (isEmpty(one) && isEmpty(other))) return true;
  if (isEmpty(one) || isEmpty(other)) return false;
  if (typeof one === 'object' && typeof other === 'object')
    return JSON.stringify(one) === JSON.stringify(other);
  return read(one) === read(other);
}

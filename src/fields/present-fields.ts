/**
 * Finds a field again when something comes back to it: a picker's answer, a scanned code, a date. Meanwhile an answer
 * of the server may have put a new record in the field's place, and with it a new control, and rows may have moved.
 */
import { listOfField } from '@/document/detail-list';
import type { Field } from '@/shell/page-document';
import type { Emit, FieldControl, FieldPlace } from './field-control';

const present = new Set<FieldControl>();

/** Counts a control among those on the page; the function returned takes it off again. */
export function enterPage(control: FieldControl): () => void {
  present.add(control);
  return () => void present.delete(control);
}

export const findPresent = (test: (control: FieldControl) => boolean): FieldControl | undefined =>
  [...present].find(test);

/** The field that the user is typing into. */
export const focusedField = () =>
  findPresent(({ element }) => Boolean(element?.contains(document.activeElement)));

/** The fields on the page now that have one of these names. */
export const presentFields = (...names: string[]): FieldControl[] =>
  [...present].filter(({ datas }) => names.includes(datas.dbname ?? ''));

const positionOf = ({ place }: FieldControl) => place.position ?? place.index;

/**
 * Gives the control that shows the same field later on; nothing once the field has left the form. A control that tells the
 * page nothing works `undrawn`, too: while its card is folded up or far from the screen, there is one for its record.
 */
export function findLater<Control extends FieldControl>(
  control: Control,
  mayBe?: 'undrawn',
): () => Control | undefined {
  const { dbname, id } = control.datas;
  const position = positionOf(control);
  const list = listOfField(window.newApp ?? {}, control.datas, position);
  const row = position === undefined ? undefined : list.keyAt(position);
  const isNamed = (other: Field) => other.dbname === dbname && other.id === id;
  const isSame = (other: FieldControl, position?: number): other is Control =>
    other.constructor === control.constructor && isNamed(other.datas) && positionOf(other) === position;
  function undrawn(position: number): Control | undefined {
    const record = list.cards[position]?.details.find(isNamed);
    if (!record) return undefined;
    const Kind = control.constructor as new (...given: [Field, FieldPlace, Emit]) => Control;
    const made = new Kind(record, { index: position, position }, control.emit);
    made.created();
    return made;
  }

  return () => {
    if (present.has(control)) return control;
    const now = row === undefined ? position : list.position(row);
    const drawn = [...present].find((other): other is Control => isSame(other, now));
    return drawn ?? (mayBe && row !== undefined ? undrawn(now!) : undefined);
  };
}

interface Waiting {
  find(): FieldControl | undefined;
  take(answer: unknown): void;
}

/** Who waits for a window message, by its name. */
const waiting = new Map<string, Waiting>();

/** Hands the window messages of a name to a field. Where several fields use one name, it belongs to the last that asked. */
export function awaitMessage<Control extends FieldControl, Answer>(
  control: Control,
  name: string,
  take: (control: Control, answer: Answer) => void,
): void {
  const find = findLater(control);
  waiting.set(name, {
    find,
    take(answer) {
      const field = find();
      if (field) take(field, answer as Answer);
    },
  });
  app.addMessageEvent(name, (answer) => waiting.get(name)?.take(answer));
}

/** Whether a field on the page waits for the message. */
export const isAwaited = (name: string) => Boolean(waiting.get(name)?.find());

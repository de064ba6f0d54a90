import { toRaw } from 'vue';

const keys = new WeakMap<object, number>();
let count = 0;

/** A key for the view that changes with the record: a record that replaces another gets a component of its own. */
export function recordKey(record: object): number {
  const raw = toRaw(record);
  let key = keys.get(raw);
  if (key === undefined) keys.set(raw, (key = ++count));
  return key;
}

/** Members of a record that are made when something first asks for one of them. Whoever reads or copies it sees no difference. */
import { toRaw } from 'vue';

const MAKE = Symbol('make');

type Late = Record<string, unknown> & { [MAKE]?(): object };

const plain = { configurable: true, enumerable: true, writable: true };

/** The record with its members made. */
function made(record: Late, names: readonly string[]): Late {
  const raw = toRaw(record);
  const members = raw[MAKE]!() as Late;
  for (const name of names) Object.defineProperty(raw, name, { ...plain, value: members[name] });
  delete raw[MAKE];
  return raw;
}

/** Gives a function that lets records have these members late. All records share the accessors, which keeps them quick. */
export function lateMembers<Name extends string>(...names: Name[]) {
  const accessors: PropertyDescriptorMap = {};
  for (const name of names) {
    accessors[name] = {
      configurable: true,
      enumerable: true,
      get(this: Late) {
        return made(this, names)[name];
      },
      set(this: Late, value: unknown) {
        made(this, names)[name] = value;
      },
    };
  }
  return <Members extends { [name in Name]?: unknown }>(
    record: Members,
    make: () => Pick<Members, Name>,
  ): void => {
    (record as Late)[MAKE] = make;
    Object.defineProperties(record, accessors);
  };
}

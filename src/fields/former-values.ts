/** What fields held before something was chosen. A page puts it back when the user refuses what follows. */
import { toRaw } from 'vue';
import type { Field } from '@/shell/page-document';

export type Held = Pick<Field, 'value' | 'text' | 'defvalue'>;

export const valuesOf = ({ value, text, defvalue }: Held): Held => ({ value, text, defvalue });

const former = new WeakMap<Field, Held>();

/** Something is about to be chosen, which may fill several fields. */
export function noteValues(...fields: Field[]): void {
  for (const field of fields) former.set(toRaw(field), valuesOf(field));
}

export const formerValue = (field: Field | undefined): Held | undefined => field && former.get(toRaw(field));

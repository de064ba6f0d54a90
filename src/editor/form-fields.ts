import type { Field, Group } from '@/shell/page-document';

/** All fields of a form, in the order of the screen. */
export const fieldsOf = (groups: Group[] = []): Field[] => groups.flatMap((group) => group.fields ?? []);

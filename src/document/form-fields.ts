/** All fields of a form, in the order of the screen. */
export const fieldsOf = <Field>(groups?: { fields?: Field[] }[]): Field[] =>
  (groups ?? []).flatMap(({ fields }) => fields ?? []);

/** The first record of a name: among fields, columns, cells or buttons. */
export const fieldNamed = <Named extends { dbname?: string }>(
  records: readonly Named[] | undefined,
  name: string | undefined,
): Named | undefined => records?.find(({ dbname }) => dbname === name);

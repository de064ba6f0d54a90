/** All fields of a form, in the order of the screen. */
export const fieldsOf = <Field>(groups?: { fields?: Field[] }[]): Field[] =>
  (groups ?? []).flatMap(({ fields }) => fields ?? []);

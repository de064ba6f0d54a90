/** All fields of a form, in the order of the screen. Servers also send null for a list that they leave out. */
export const fieldsOf = <Field>(groups?: { fields?: Field[] }[]): Field[] =>
  (groups ?? []).flatMap(({ fields }) => fields ?? []);

import type { Plugin } from 'vite';

const tables = /[\\/]json5[\\/]lib[\\/]unicode\.js$/;
const known = `
exports.Space_Separator = /\\p{Space_Separator}/u;
exports.ID_Start = /\\p{ID_Start}/u;
exports.ID_Continue = /\\p{ID_Continue}/u;
`;

/** The reader of literals brings long tables of all letters that names may have. Browsers know these themselves. */
export const withoutLetters = (): Plugin => ({
  name: 'without-letters',
  transform: (_code, id) => (tables.test(id) ? { code: known, map: null } : undefined),
});

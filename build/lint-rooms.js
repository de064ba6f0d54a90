/*
 * Keeps imports between the rooms of `src/` running one way, as a lint rule: a file may import
 * from its own room and from those before it in `rooms`, but not from a later one. `create`
 * settles the place of the linted file once, and `check` then compares it with the place of each
 * relative or `@/` target that a module statement names.
 */
import path from 'node:path';
import { rooms } from './rooms.js';

/**
 * `path.join` keeps the closing slash. With it, `startsWith` in `level` can't match a sibling
 * folder whose name merely begins with "src", and the slice leaves the room's name as the first
 * part.
 */
const source = path.join(import.meta.dirname, '../src/');

/** The room that a file of `src/` lies in, as its place in the order; -1 for a file outside every room. */
function level(file) {
  return file.startsWith(source) ? rooms.indexOf(file.slice(source.length).split(path.sep)[0]) : -1;
}

const downwards = {
  create(context) {
    const from = level(context.filename);
    function check(node) {
      const target = node.source?.value;
      // Plain exports have no source and computed `import()` calls no string value, so both stop
      // here, as do bare package names. A scoped package passes the pattern, but then resolves to
      // a path below the importing file's own folder, hence to the same room, and is not reported.
      if (from < 0 || typeof target !== 'string' || !/^[.@]/.test(target)) return;
      const file = target.startsWith('@/')
        ? path.join(source, target.slice(2))
        : path.resolve(path.dirname(context.filename), target);
      const to = level(file);
      // A target outside the rooms has -1, which is below any `from` that gets this far. A room at
      // place 1 may import from places 0 and 1, while place 2 is reported.
      if (to > from) {
        context.report({
          node,
          message: `The room "${rooms[from]}" may not import from the later room "${rooms[to]}".`,
        });
      }
    }
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    };
  },
};

export default { meta: { name: 'rooms' }, rules: { downwards } };

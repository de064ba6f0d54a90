import type { Rolldown } from 'vite';
import { rooms } from './rooms.js';
import { alias } from './settings.ts';

/** Rooms whose pages have little in common: each loads what it needs. */
const apart = ['host-pages'];
/** The rooms of the pages that business rooms extend, each for a kind of page of its own. */
const kinds = ['editor', 'detail', 'list'];
const isBusiness = (room: string) => rooms.indexOf(room) > rooms.indexOf('list');

/** The room that a module lies in; nothing for one outside of the rooms, and for entries. */
function roomOf(id: string): string | undefined {
  const [room = '', folder] = id.startsWith(`${alias['@']}/`)
    ? id.slice(alias['@'].length + 1).split('/')
    : [];
  return rooms.includes(room) && folder !== 'pages' && folder !== 'scripts' ? room : undefined;
}

type Modules = Pick<Rolldown.PluginContext, 'getModuleInfo'>;

/** The rooms that a module needs, its own among them. */
function roomsNeeded(id: string, modules: Modules, seen = new Set<string>()): Set<string | undefined> {
  seen.add(id);
  const imported = (modules.getModuleInfo(id)?.importedIds ?? []).filter(
    (one) => roomOf(one) && !seen.has(one),
  );
  return new Set([roomOf(id), ...imported.flatMap((one) => [...roomsNeeded(one, modules, seen)])]);
}

/** Whether a page or a script needs a module from its start. What is imported where it is used stays apart. */
function isNeededAtStart(id: string, modules: Modules): boolean {
  const importers = new Set([id]);
  for (const importer of importers) {
    const info = modules.getModuleInfo(importer);
    if (info?.isEntry) return true;
    info?.importers.forEach((further) => importers.add(further));
  }
  return false;
}

/** Packages, and the helpers that the build itself adds. */
const isLibrary = (id: string) => /[\\/]node_modules[\\/]|^\0/.test(id);

/**
 * The output file that a module goes into. Each room has one, and a business room one for each kind of page: the
 * script of a list loads nothing that needs the editor.
 */
export function sharedFile(id: string, modules: Modules): string | null {
  const room = isLibrary(id) ? 'libraries' : roomOf(id);
  if (!room || apart.includes(room) || !isNeededAtStart(id, modules)) return null;
  if (!isBusiness(room)) return room;
  const needed = roomsNeeded(id, modules);
  return [room, ...kinds.filter((kind) => needed.has(kind))].join('-');
}

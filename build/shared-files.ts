import path from 'node:path';
import type { Rolldown } from 'vite';
import { rooms } from './rooms.js';
import { alias } from './settings.ts';

/** Rooms whose pages have little in common: each loads what it needs. */
const apart = ['own-pages', 'host-pages'];
/** The rooms of the pages that business rooms extend, each for a kind of page of its own. */
const kinds = ['editor', 'detail', 'list'];
const isBusiness = (room: string) => rooms.indexOf(room) > rooms.indexOf('list');

const root = path.dirname(alias['@']);

/** Where a module lies below the project's folder, whose own path may hold any name. */
const placeOf = (id: string) => (id.startsWith(`${root}/`) ? id.slice(root.length) : id);

/** The room that a module lies in; nothing for one outside of the rooms, and for entries. */
function roomOf(id: string): string | undefined {
  const [, room = '', folder] = /^\/src\/([^/]+)\/([^/]+)/.exec(placeOf(id)) ?? [];
  return rooms.includes(room) && folder !== 'pages' && folder !== 'scripts' ? room : undefined;
}

const nameOf = (id: string) => /([^/]+)\.ts$/.exec(id)?.[1] ?? '';

type Modules = Pick<Rolldown.PluginContext, 'getModuleInfo'>;

/** The rooms that a module needs, its own among them. */
function roomsNeeded(id: string, modules: Modules, seen = new Set<string>()): Set<string | undefined> {
  seen.add(id);
  const imported = (modules.getModuleInfo(id)?.importedIds ?? []).filter(
    (one) => roomOf(one) && !seen.has(one),
  );
  return new Set([roomOf(id), ...imported.flatMap((one) => [...roomsNeeded(one, modules, seen)])]);
}

/** Where the pages and scripts lie that need a module from their start. What is imported where it is used stays apart. */
function neededBy(id: string, modules: Modules): string[] {
  const importers = new Set([id]);
  for (const importer of importers) {
    modules.getModuleInfo(importer)?.importers.forEach((further) => importers.add(further));
  }
  return [...importers].filter((importer) => modules.getModuleInfo(importer)?.isEntry).map(placeOf);
}

const scans = /scan[^/]*$/i;
/** What mostly these pages and scripts need of a room lies apart, so that forms don't load it, and lists no forms. */
const aside: Record<string, { kind: string; entries: RegExp }[] | undefined> = {
  frame: [{ kind: 'figures', entries: /\/statistics\/pages\// }],
  editor: [
    { kind: 'scan', entries: scans },
    { kind: 'line', entries: /edit[^/]*$/ },
    // Forms whose lines open on pages that belong to any form of their kind.
    { kind: 'lines', entries: /\/(engineering|production|price|project|kumovemanage)\// },
  ],
  list: [{ kind: 'sharing', entries: /shareperson[^/]*$/ }],
  // Pages with data of their own.
  statistics: [
    { kind: 'samples', entries: /\/statistics\/pages\/view\/(?!sta-|analysis\/|statistics\/business)/ },
  ],
};

/** Nearly all: a few others may need it, too, and load one file more. */
const MOSTLY = 0.75;

/** What no more pages and scripts of a business room share than this has a file of its own. */
const FEW = 3;

/** The page for forms. What it doesn't need of the rooms that it stands on lies apart, for the pages that do. */
const form = /\/main\/pages\/view\/bill\.ts$/;
const underForms = ['libraries', 'shell', 'fields', 'frame', 'editor'];

/** The part of its room that a module lies in. What stands on such a part lies there, too, or else all would load it. */
function partOf(id: string, modules: Modules): string | undefined {
  const room = roomOf(id) ?? '';
  const entries = neededBy(id, modules);
  if (!aside[room] || entries.some((entry) => form.test(entry))) return undefined;
  const isFor = ({ entries: meant }: { entries: RegExp }) =>
    entries.filter((entry) => meant.test(entry)).length >= MOSTLY * entries.length;
  const own = aside[room].find(isFor)?.kind;
  const imported = modules.getModuleInfo(id)?.importedIds.filter((one) => roomOf(one) === room) ?? [];
  return own ?? imported.map((one) => partOf(one, modules)).find(Boolean);
}

/** The cleaner of markup, which forms load late. */
const cleaner = /[\\/]dompurify[\\/]|\/shell\/markup\.ts$/;

/** Packages, and the helpers that the build itself adds. */
const isLibrary = (id: string) => /[\\/]node_modules[\\/]|^\0/.test(id);

/**
 * The output file that a module goes into. Each room has one, and a business room one for each kind of page: the
 * script of a list loads nothing that needs the editor.
 */
export function sharedFile(id: string, modules: Modules): string | null {
  if (cleaner.test(placeOf(id))) return 'markup';
  const room = isLibrary(placeOf(id)) ? 'libraries' : roomOf(id);
  if (!room || apart.includes(room)) return null;
  const entries = neededBy(id, modules);
  if (!entries.length) return null;
  const part = partOf(id, modules);
  if (part) return `${room}-${part}`;
  if (underForms.includes(room) && !entries.some((entry) => form.test(entry))) return `${room}-more`;
  if (!isBusiness(room)) return room;
  // What a single page or script needs is its own.
  if (entries.length === 1) return null;
  // Scripts of forms load nothing that is there for the camera.
  if (entries.every((entry) => scans.test(entry))) return `${room}-scan`;
  if (entries.length <= FEW) return [room, ...new Set(entries.map(nameOf).toSorted())].join('-');
  const needed = roomsNeeded(id, modules);
  return [room, ...kinds.filter((kind) => needed.has(kind))].join('-');
}

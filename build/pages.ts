import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Plugin, Rolldown } from 'vite';

const template = readFileSync(new URL('page.html', import.meta.url), 'utf8');

/** The files below the folders of this name in all rooms, by their public paths without the ending. */
function filesIn(folder: string, publicFolder = ''): Record<string, string> {
  const found: Record<string, string> = {};
  for (const file of readdirSync('src', { recursive: true, encoding: 'utf8' })) {
    const [, kind, ...rest] = file.split(path.sep);
    if (kind !== folder || !/(?<!\.test)\.ts$/.test(file)) continue;
    found[publicFolder + rest.join('/').replace(/\.ts$/, '')] = path.resolve('src', file);
  }
  return found;
}

/** The entries of the client: every file below a room's `pages/` is a page, every file below `scripts/` a private script. */
export const entries = () => ({ ...filesIn('pages'), ...filesIn('scripts', 'assets/js/') });

/** Every file below a room's `plain/` is a script that pages include without a type. */
export const plainEntries = () => filesIn('plain');

export const isPrivateScript = (entry: string) => entry.startsWith('assets/js/');

/**
 * Writes an HTML document for every page entry, with its own script, its rooms and their styles. Private scripts link
 * the styles that their page lacks.
 */
export function pageDocuments(): Plugin {
  return {
    name: 'page-documents',
    apply: 'build',
    generateBundle(_, bundle) {
      const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
      for (const entry of chunks.filter(({ isEntry }) => isEntry)) {
        if (isPrivateScript(entry.name)) entry.code += linkStyles(entry, bundle);
        else {
          const source = documentFor(entry, bundle);
          this.emitFile({ type: 'asset', fileName: `${entry.name}.html`, source });
        }
      }
    },
  };
}

const stylesOf = (chunks: Rolldown.OutputChunk[]) => [
  ...new Set(chunks.flatMap((chunk) => [...(chunk.viteMetadata?.importedCss ?? [])])),
];

function linkStyles(script: Rolldown.OutputChunk, bundle: Rolldown.OutputBundle): string {
  const styles = stylesOf([...staticImports(script, bundle)]);
  if (!styles.length) return '';
  const paths = styles.map((file) => path.posix.relative(path.posix.dirname(script.fileName), file));
  return `
for (const path of ${JSON.stringify(paths)}) {
  const { href } = new URL(path, import.meta.url);
  if ([...document.querySelectorAll('link')].some((link) => link.href === href)) continue;
  document.head.append(Object.assign(document.createElement('link'), { rel: 'stylesheet', href }));
}
`;
}

/**
 * Any script or style of a page may get lost on its way: what the page says then stands in its document, the end of which may
 * be yet to come.
 */
const tellLoss =
  "window.addEventListener('load', () => document.body.append(document.querySelector('template').content))";

function documentFor(page: Rolldown.OutputChunk, bundle: Rolldown.OutputBundle): string {
  const scripts = [...staticImports(page, bundle)];
  const root = '../'.repeat(page.name.split('/').length - 1) || './';
  const lines = [
    ...stylesOf(scripts).map(
      (file) => `<link rel="stylesheet" href="${root}${file}" onerror="${tellLoss}" />`,
    ),
    ...scripts
      .filter((chunk) => chunk !== page && !isStyleOnly(chunk))
      .map((chunk) => `<link rel="modulepreload" href="${root}${chunk.fileName}" />`),
    `<script type="module" src="${root}${page.fileName}" onerror="${tellLoss}"></script>`,
  ];
  // Pages find other pages of the client by it.
  return template
    .replace('<html', `<html data-root="${root}"`)
    .replace('<!-- scripts -->', lines.join('\n    '));
}

/** The build leaves out the script of a chunk that holds nothing but styles. */
const isStyleOnly = ({ moduleIds }: Rolldown.OutputChunk) =>
  moduleIds.every((id) => /\.css$|[?&]type=style/.test(id));

/** A chunk and all that it imports at load, the deepest first, so that later styles win over earlier ones. */
function staticImports(
  chunk: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
  found = new Set<Rolldown.OutputChunk>(),
  visited = new Set<string>(),
): Set<Rolldown.OutputChunk> {
  visited.add(chunk.fileName);
  for (const name of chunk.imports) {
    const imported = bundle[name];
    if (imported?.type === 'chunk' && !visited.has(name)) staticImports(imported, bundle, found, visited);
  }
  return found.add(chunk);
}

import { build, type Plugin, type ResolvedConfig } from 'vite';
import { plainEntries } from './pages.ts';
import { withoutFetch } from './without-fetch.ts';
import { withoutLetters } from './without-letters.ts';

/** Large, and needed by few pages: it lies beside the scripts, which load it late. */
const late = 'pinyin-pro';

/**
 * Builds the plain scripts of the host's older pages into the client's folder. Such a script has done its work when the next
 * one begins, so it can't import: each is one file, with its styles.
 */
export function plainScripts(): Plugin {
  let client: ResolvedConfig;
  const write = (name: string, input: string, format: 'iife' | 'es') =>
    build({
      configFile: false,
      publicDir: false,
      logLevel: 'warn',
      plugins: [withoutFetch(), withoutLetters()],
      resolve: { alias: client.resolve.alias },
      define: client.define,
      build: {
        outDir: client.build.outDir,
        emptyOutDir: false,
        target: client.build.target,
        rolldownOptions: {
          input,
          external: input === late ? [] : [late],
          preserveEntrySignatures: 'strict',
          checks: { emptyImportMeta: false },
          output: { format, entryFileNames: `${name}.js`, paths: { [late]: `./${late}.js` } },
        },
      },
    });
  return {
    name: 'plain-scripts',
    apply: 'build',
    configResolved(config) {
      client = config;
    },
    async writeBundle() {
      for (const [name, file] of Object.entries(plainEntries())) await write(name, file, 'iife');
      await write(`view/advice/${late}`, late, 'es');
    },
  };
}

/*
 * Builds the browser client into `dist/client`, with relative asset URLs because `base` is `./`.
 * `entries()` supplies the bundler's inputs, and `isPrivateScript` from the same module later
 * decides how each entry's output is named. Values under `define` replace their identifiers as
 * source text, so strings pass through `JSON.stringify` to arrive quoted.
 */
import vue from '@vitejs/plugin-vue';
import { defineConfig } from 'vite';
import { compiledAtOnce } from './build/compiled-at-once.ts';
import { lateScripts } from './build/late-scripts.ts';
import { entries, isPrivateScript, pageDocuments } from './build/pages.ts';
import { plainScripts } from './build/plain-scripts.ts';
import { alias, browsers, comparedCompany, defaultHostUrl, product } from './build/settings.ts';
import { sharedFile } from './build/shared-files.ts';
import { withoutFetch } from './build/without-fetch.ts';
import { withoutLetters } from './build/without-letters.ts';

/** The client: its pages, its private scripts, and the files that they share. */
export default defineConfig({
  base: './',
  plugins: [
    vue(),
    pageDocuments(),
    withoutFetch(),
    withoutLetters(),
    lateScripts(),
    compiledAtOnce(),
    plainScripts(),
  ],
  resolve: { alias },
  define: {
    __DEFAULT_HOST_URL__: JSON.stringify(defaultHostUrl),
    __PRODUCT__: JSON.stringify(product),
    __COMPARED_COMPANY__: String(comparedCompany),
    __VUE_OPTIONS_API__: 'false',
  },
  build: {
    outDir: 'dist/client',
    target: browsers,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: entries(),
      output: {
        // A private script keeps a fixed name at the output root, so `demo` becomes `demo.js` in
        // every build. Other entries carry a content hash, as in `assets/pages/demo-[hash].js`, so
        // their names can change between builds.
        entryFileNames: ({ name }) => (isPrivateScript(name) ? '[name].js' : 'assets/pages/[name]-[hash].js'),
        chunkFileNames: 'assets/rooms/[name]-[hash].js',
        assetFileNames: 'assets/rooms/[name]-[hash][extname]',
        codeSplitting: {
          groups: [{ name: sharedFile, debugName: 'rooms', includeDependenciesRecursively: false }],
        },
      },
    },
  },
});

import { fileURLToPath } from 'node:url';
import vue from '@vitejs/plugin-vue';
import { defineConfig } from 'vite';
import { entries, isPrivateScript, pageDocuments } from './build/pages.ts';
import { rooms } from './build/rooms.js';
import { alias, browsers, defaultHostUrl } from './build/settings.ts';

const source = fileURLToPath(new URL('src/', import.meta.url));
const libraries = /[\\/]node_modules[\\/]/;

/** The client: its pages, its private scripts, and one shared file a room. */
export default defineConfig({
  base: './',
  plugins: [vue(), pageDocuments()],
  resolve: { alias },
  define: {
    __DEFAULT_HOST_URL__: JSON.stringify(defaultHostUrl),
    __VUE_OPTIONS_API__: 'false',
  },
  build: {
    outDir: 'dist/client',
    target: browsers,
    modulePreload: { polyfill: false },
    rolldownOptions: {
      input: entries(),
      output: {
        entryFileNames: ({ name }) => (isPrivateScript(name) ? '[name].js' : 'assets/pages/[name]-[hash].js'),
        chunkFileNames: 'assets/rooms/[name]-[hash].js',
        assetFileNames: 'assets/rooms/[name]-[hash][extname]',
        codeSplitting: {
          groups: [
            // Large libraries that only some pages load stay in files of their own.
            { name: 'pinyin', test: /[\\/]node_modules[\\/]pinyin-pro[\\/]/, priority: 3 },
            { name: 'libraries', test: libraries, priority: 2 },
            ...rooms.map((room) => ({
              name: room,
              test: (id: string) =>
                id.startsWith(`${source}${room}/`) && !/[\\/](pages|scripts)[\\/]/.test(id),
              priority: 1,
            })),
          ],
        },
      },
    },
  },
});

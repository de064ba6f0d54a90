import { fileURLToPath } from 'node:url';
import vue from '@vitejs/plugin-vue';
import { defineConfig, type Rolldown } from 'vite';
import { entries, isPrivateScript, pageDocuments } from './build/pages.ts';
import { rooms } from './build/rooms.js';
import { alias, browsers, defaultHostUrl } from './build/settings.ts';

const source = fileURLToPath(new URL('src/', import.meta.url));
const libraries = /[\\/]node_modules[\\/]/;

/** The shared file of modules that pages load at their start. What is imported where it is used stays out of it. */
const atStart = (file: string) => (id: string, graph: Pick<Rolldown.PluginContext, 'getModuleInfo'>) => {
  const importers = new Set([id]);
  for (const module of importers) {
    const info = graph.getModuleInfo(module);
    if (info?.isEntry) return file;
    info?.importers.forEach((importer) => importers.add(importer));
  }
  return null;
};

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
            { name: atStart('libraries'), test: libraries, priority: 2 },
            ...rooms.map((room) => ({
              name: atStart(room),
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

import { fileURLToPath } from 'node:url';
import vue from '@vitejs/plugin-vue';
import { defineConfig } from 'vite';
import { alias, browsers } from '../build/settings.ts';

/** The phone in the browser, served at `/`; its files lie below `/host/`. */
export default defineConfig({
  root: fileURLToPath(new URL('phone', import.meta.url)),
  base: '/host/',
  plugins: [vue()],
  resolve: { alias },
  define: { __VUE_OPTIONS_API__: 'false' },
  build: {
    outDir: '../../dist/host',
    emptyOutDir: true,
    assetsDir: '',
    target: browsers,
    modulePreload: { polyfill: false },
  },
});

import type { Plugin } from 'vite';

const stub = '\0without-fetch';

/** Axios brings two ways to send a request, and uses the older one where it is there: each page is spared the other. */
export const withoutFetch = (): Plugin => ({
  name: 'without-fetch',
  enforce: 'pre',
  resolveId: (id, importer = '') =>
    id === './fetch.js' && /[\\/]axios[\\/]lib[\\/]adapters[\\/]/.test(importer) ? stub : undefined,
  load: (id) => (id === stub ? 'export const getFetch = () => undefined;' : undefined),
});

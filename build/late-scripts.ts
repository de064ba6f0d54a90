import type { Plugin } from 'vite';

/** Has each late script asked for at the address that the page names, which `src/fields/late-scripts.ts` may change. */
export const lateScripts = (): Plugin => ({
  name: 'late-scripts',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue;
        file.code = file.code.replace(
          /\bimport\(([`'"])([^`'"]+\.js)\1\)/g,
          'import((self.lateScript||String)("$2"))',
        );
      }
    },
  },
});

import type { Plugin } from 'vite';

/** Browsers that know this remark, in a file's first line, compile the file beside the page's start, not piece by piece. */
const remark = '//# allFunctionsCalledOnLoad\n';

/** Marks the files that pages share. */
export const compiledAtOnce = (): Plugin => ({
  name: 'compiled-at-once',
  generateBundle: {
    // The bundler still puts a line at the top of files that load others later.
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && !file.isEntry && !file.isDynamicEntry) file.code = remark + file.code;
      }
    },
  },
});

/** Measures the speed of the client: forms in a real browser, counting a warehouse there, and the text of long lists. */
import { build, installPackages } from './install.mjs';

installPackages();
build();

const { tsImport } = await import('tsx/esm/api');
await tsImport('../tests/bench/forms.ts', import.meta.url);
console.log();
await tsImport('../tests/bench/count.ts', import.meta.url);
console.log();
await tsImport('../tests/bench/list-text.ts', import.meta.url);

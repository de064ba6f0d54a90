/** Measures the speed of the client: forms, counting and the calendar in a real browser, and the text of long lists. */
import { build, installPackages, run } from './install.mjs';

installPackages();
build();
// Each in a process of its own: nothing that one has loaded slows or stops the next.
for (const bench of ['forms', 'count', 'calendar', 'list-text']) {
  run(process.execPath, ['--import', 'tsx', `tests/bench/${bench}.ts`]);
  console.log();
}

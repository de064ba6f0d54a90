import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';
import type { Reporter } from 'vitest/node';

/** Names in the end which flows have passed at the second try only, and what was wrong at the first. */
const secondTries: Reporter = {
  onTestRunEnd(files) {
    const tests = files.flatMap(({ children }) => Array.from(children.allTests()));
    for (const test of tests.filter((one) => one.diagnostic()?.flaky)) {
      const reasons = test.result().errors?.map(({ message }) => message);
      console.warn(`Passed at the second try: ${test.fullName}\n  ${reasons?.join('\n  ')}`);
    }
  },
};

/** Page flows: the built client in a real browser, on the host's stand-in with the example company. */
export default defineConfig({
  // What flows run inside pages must run in old ones too.
  oxc: { target: 'chrome70' },
  test: {
    globalSetup: 'tests/harness/browser.ts',
    include: ['tests/**/*.flow.ts'],
    sequence: { concurrent: true },
    // Flow files share nothing but the browser.
    isolate: false,
    // Three pages for two processors: more only wait for each other, and beyond 24 for the browser they share.
    maxConcurrency: 3,
    maxWorkers: Math.min(Math.ceil(availableParallelism() / 2), 8),
    // The longest flow takes 80 seconds on a very busy machine; one that hangs still ends.
    testTimeout: 180_000,
    // One slow moment of a busy machine isn't a fault.
    retry: 1,
    reporters: ['default', secondTries],
  },
});

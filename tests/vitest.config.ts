import { defineConfig } from 'vitest/config';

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
    maxConcurrency: 3,
    // More pages at once only wait for each other.
    maxWorkers: 4,
    testTimeout: 60_000,
    // One slow moment of a shared machine isn't a fault; what was tried again is reported.
    retry: process.env.CI ? 1 : 0,
    reporters: ['default'],
  },
});

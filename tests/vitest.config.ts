import { defineConfig } from 'vitest/config';

/** Page flows: the built client in a real browser, on the host's stand-in with the example company. */
export default defineConfig({
  test: {
    include: ['tests/**/*.flow.ts'],
    testTimeout: 30_000,
    hookTimeout: 30_000,
    reporters: ['default'],
  },
});

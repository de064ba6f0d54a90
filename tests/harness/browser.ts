import { rm } from 'node:fs/promises';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { findBrowser } from '../../scripts/browser.mjs';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the browser of this run can be reached. */
    browser: string;
  }
}

/** What failed flows leave behind, until the next run. */
export const traces = '.cache/flows';

/** Starts the one browser that all flows of a run share. */
export default async function startBrowser(project: TestProject): Promise<() => Promise<void>> {
  await rm(traces, { recursive: true, force: true });
  const browser = await chromium.launchServer({ executablePath: findBrowser() });
  project.provide('browser', browser.wsEndpoint());
  return () => browser.close();
}

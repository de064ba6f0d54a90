import { rm } from 'node:fs/promises';
import { chromium } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { findFlowBrowser } from '../../scripts/browser.mjs';
import { startOldestBrowser } from './oldest-browser.ts';

declare module 'vitest' {
  interface ProvidedContext {
    /** Where the browser of this run can be reached. */
    browser: string;
    /** Where the oldest browser can be reached, on machines that can run it. */
    oldestBrowser?: string;
  }
}

/** What failed flows leave behind, until the next run. */
export const traces = '.cache/flows';

export const traceOf = (testName: string) =>
  `${traces}/${testName.replace(/[^\p{L}\d]+/gu, '-').slice(0, 80)}`;

/** Starts the browsers that all flows of a run share. */
export default async function startBrowsers(project: TestProject): Promise<() => Promise<void>> {
  await rm(traces, { recursive: true, force: true });
  const [browser, oldest] = await Promise.all([
    chromium.launchServer({ executablePath: findFlowBrowser() }),
    startOldestBrowser(),
  ]);
  project.provide('browser', browser.wsEndpoint());
  project.provide('oldestBrowser', oldest?.wsEndpoint());
  return async () => {
    await Promise.all([browser.close(), oldest?.close()]);
  };
}

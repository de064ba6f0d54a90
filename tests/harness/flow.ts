import { mkdir, writeFile } from 'node:fs/promises';
import { type Browser, chromium } from 'playwright-core';
import { inject, test } from 'vitest';
import { startServer } from '../../host/server.ts';
import { traceOf, traces } from './browser.ts';
import { Phone } from './phone.ts';
import { patience } from './until.ts';

/** Wide enough for the host's panel beside the phone. */
export const device = {
  viewport: { width: 1100, height: 900 },
  hasTouch: true,
  reducedMotion: 'reduce',
} as const;

let connected: Promise<Browser> | undefined;

/** A test in which a user handles a phone. Each has a browser profile and a company of its own. */
export const flow = test.extend<{ phone: Phone }>({
  phone: async ({ task }, use) => {
    const browser = await (connected ??= chromium.connect(inject('browser')));
    const server = await startServer({ port: 0 });
    const context = await browser.newContext(device);
    context.setDefaultTimeout(patience);
    const phone = new Phone(await context.newPage(), server.url);
    await phone.watchPages();
    await use(phone);
    const { errors } = phone;
    if (errors.length || task.result?.state === 'fail') await keepTrace(task.name, phone);
    await context.close();
    await server.close();
    if (errors.length) throw new AggregateError(errors, 'A page has failed');
  },
});

/** Leaves a picture of the phone and the host's log for whoever looks into a failure. */
async function keepTrace(name: string, phone: Phone): Promise<void> {
  const file = traceOf(name);
  await mkdir(traces, { recursive: true });
  await phone.window.screenshot({ path: `${file}.png` });
  await writeFile(`${file}.log`, (await phone.log()).toReversed().join('\n'));
}

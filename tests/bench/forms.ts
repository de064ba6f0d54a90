/**
 * How fast a form is in a real browser: orders of different lengths are opened, to edit and to read, and a quantity is
 * typed into.
 * The browser draws without waiting for a display, so the times are those of the work alone. Those of a warehouse
 * terminal stand beside them: its processor is six times slower.
 */
import { fileURLToPath } from 'node:url';
import type { ConsoleMessage } from 'playwright-core';
import type { Phone } from '../harness/phone.ts';
import { browser, end, HERE, ms, newPhone, show, TERMINAL, within } from './measuring.ts';

/** How often an order is opened, and how many keys are typed; the first ones warm up and don't count. */
const OPENINGS = { warmUp: 2, measured: 7 };
const KEYS = { warmUp: 20, measured: 100 };

await browser.addInitScript({ path: fileURLToPath(new URL('stopwatch.js', import.meta.url)) });

/** Waits for a time that `stopwatch.js` reports. Looking into the form meanwhile would slow it down. */
async function timeOf(event: 'usable' | 'key', phone: Phone): Promise<number> {
  const isReport = (message: ConsoleMessage) => message.text().startsWith(`${event} `);
  const report = await phone.window.waitForEvent('console', isReport);
  return Number(report.text().split(' ')[1]);
}

/** The server pages that show an order. */
const FORM = 'caigoubill.ashx?';
const DETAILS = 'CaiGouDetails.ashx?ord=1&';

/** Opens an order on a phone of its own, and closes the phone again when the work is done. */
async function withOrder<Result>(
  lines: number,
  slowness: number,
  work: (phone: Phone, usable: number) => Promise<Result>,
  page = FORM,
) {
  const phone = await newPhone(slowness);
  const [usable] = await Promise.all([
    timeOf('usable', phone),
    phone.start({ open: `sysn/view/store/caigou/${page}lines=${lines}` }),
  ]);
  const result = await work(phone, usable);
  await phone.window.close();
  return result;
}

const openingTime = (lines: number, slowness: number, page: string) =>
  withOrder(
    lines,
    slowness,
    async (phone, usable) => usable - (await phone.answeredAt(page.split('.')[0]!)),
    page,
  );

/** The times of the keys in milliseconds. */
async function type(phone: Phone): Promise<number[]> {
  const times: number[] = [];
  await phone.page.getByLabel('数量').first().selectText();
  for (let count = 1; count <= KEYS.warmUp + KEYS.measured; count++) {
    // Every key changes the number: 1, 12, 1, 14, 1 ...
    const key = count > 1 && count % 2 ? 'Backspace' : String((count % 9) + 1);
    const [time] = await Promise.all([timeOf('key', phone), phone.window.keyboard.press(key)]);
    times.push(time);
  }
  return times.slice(KEYS.warmUp);
}

/** Bytes of the scripts that the form has loaded, as they are compressed on the way. */
const scriptSize = (phone: Phone) =>
  phone.page
    .locator('body')
    .evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ name }) => name.endsWith('.js'))
        .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
    );

/** Bytes that the scripts of the phone and its open pages hold. */
async function memory(phone: Phone): Promise<number> {
  const session = await browser.newCDPSession(phone.window);
  await session.send('HeapProfiler.collectGarbage');
  return (await session.send('Runtime.getHeapUsage')).usedSize;
}

const typed = (keys: number[]) => [ms(within(0.5, keys)), ms(within(0.95, keys))];

const sizes = [20, 200, 1000];
const ways = [FORM, DETAILS].flatMap((page) => [HERE, TERMINAL].map((slowness) => ({ page, slowness })));
const openings = sizes.map(() => ways.map((): number[] => []));
// In turns, so that whatever else the machine does concerns all of them.
for (let run = 0; run < OPENINGS.warmUp + OPENINGS.measured; run++) {
  for (const [place, lines] of sizes.entries()) {
    for (const [way, { page, slowness }] of ways.entries()) {
      openings[place]![way]!.push(await openingTime(lines, slowness, page));
    }
  }
}

console.log(`Order form in Chromium ${browser.browser()!.version()}`);
const captions = ['lines', 'opens in', 'on terminal', 'to read', 'on terminal', 'key: median', '95 %'];
show(...captions, 'on terminal', '95 %', 'memory', 'scripts');
for (const [place, lines] of sizes.entries()) {
  const opened = openings[place]!.map((times) => ms(within(0.5, times.slice(OPENINGS.warmUp))));
  const onTerminal = await withOrder(lines, TERMINAL, type);
  await withOrder(lines, HERE, async (phone) => {
    const scripts = await scriptSize(phone);
    show(
      String(lines),
      ...opened,
      ...typed(await type(phone)),
      ...typed(onTerminal),
      `${((await memory(phone)) / 2 ** 20).toFixed(1)} MB`,
      `${Math.round(scripts / 1000)} kB`,
    );
  });
}

await end();

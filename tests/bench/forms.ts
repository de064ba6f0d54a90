/**
 * How fast a form is in a real browser: orders of different lengths are opened, and a quantity is typed into.
 * The browser draws without waiting for a display, so the times are those of the work alone.
 */
import { fileURLToPath } from 'node:url';
import { chromium, type Frame } from 'playwright-core';
import { startServer } from '../../host/server.ts';
import { findBrowser } from '../../scripts/browser.mjs';
import { Phone } from '../harness/phone.ts';

/** How often an order is opened, and how many keys are typed; the first ones warm up and don't count. */
const OPENINGS = { warmUp: 2, measured: 9 };
const KEYS = { warmUp: 20, measured: 200 };

/** What `stopwatch.js` notes in the form. */
interface Times {
  usable: number;
  keys: number[];
}

declare global {
  interface Window {
    stopwatch: Times;
  }
}

const server = await startServer({ port: 0 });
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ['--disable-frame-rate-limit', '--disable-gpu-vsync'],
});

/** Opens an order on a phone of its own, and closes the phone again when the work is done. */
async function withOrder<Result>(lines: number, work: (form: Frame, phone: Phone) => Promise<Result>) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    reducedMotion: 'reduce',
  });
  await context.addInitScript({ path: fileURLToPath(new URL('stopwatch.js', import.meta.url)) });
  const phone = new Phone(await context.newPage(), server.url);
  await phone.start({ open: `sysn/view/store/caigou/caigoubill.ashx?lines=${lines}` });
  await phone.page.getByLabel('数量').first().waitFor();
  const form = phone.window.frames().find((frame) => frame.url().endsWith('/view/bill.html'))!;
  await form.waitForFunction(() => window.stopwatch.usable);
  const result = await work(form, phone);
  await context.close();
  return result;
}

const openingTime = (lines: number) =>
  withOrder(lines, async (form, phone) => {
    const { usable } = await form.evaluate(() => window.stopwatch);
    return usable - (await phone.answeredAt('caigoubill'));
  });

/** The times of the keys in milliseconds. */
async function type(form: Frame, phone: Phone): Promise<number[]> {
  await phone.page.getByLabel('数量').first().selectText();
  for (let count = 1; count <= KEYS.warmUp + KEYS.measured; count++) {
    // Every key changes the number: 1, 12, 1, 14, 1 ...
    await phone.window.keyboard.press(count > 1 && count % 2 ? 'Backspace' : String((count % 9) + 1));
    await form.waitForFunction((typed) => window.stopwatch.keys.length === typed, count);
  }
  return (await form.evaluate(() => window.stopwatch.keys)).slice(KEYS.warmUp);
}

/** Bytes of the scripts that the form has loaded, as they are compressed on the way. */
const scriptSize = (form: Frame) =>
  form.evaluate(() =>
    (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name }) => name.endsWith('.js'))
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0),
  );

/** Bytes that the scripts of the phone and its open pages hold. */
async function memory(phone: Phone): Promise<number> {
  const session = await phone.window.context().newCDPSession(phone.window);
  await session.send('HeapProfiler.collectGarbage');
  return (await session.send('Runtime.getHeapUsage')).usedSize;
}

/** The time below which a part of the times lie. */
const within = (part: number, times: number[]) =>
  times.toSorted((one, other) => one - other)[Math.floor(part * times.length)]!;

const show = (...cells: string[]) => console.log(cells.map((cell) => cell.padStart(12)).join(''));
const ms = (time: number) => `${time.toFixed(time < 100 ? 1 : 0)} ms`;

const sizes = [20, 200, 1000];
const openings = sizes.map((): number[] => []);
// In turns, so that whatever else the machine does concerns all sizes.
for (let run = 0; run < OPENINGS.warmUp + OPENINGS.measured; run++) {
  for (const [place, lines] of sizes.entries()) openings[place]!.push(await openingTime(lines));
}

console.log(`Order form in Chromium ${browser.version()}`);
show('lines', 'opens in', 'key: median', '95 %', 'memory', 'scripts');
for (const [place, lines] of sizes.entries()) {
  await withOrder(lines, async (form, phone) => {
    const scripts = await scriptSize(form);
    const keys = await type(form, phone);
    show(
      String(lines),
      ms(within(0.5, openings[place]!.slice(OPENINGS.warmUp))),
      ms(within(0.5, keys)),
      ms(within(0.95, keys)),
      `${((await memory(phone)) / 2 ** 20).toFixed(1)} MB`,
      `${Math.round(scripts / 1000)} kB`,
    );
  });
}

await browser.close();
await server.close();

/**
 * How fast a warehouse is counted: a key in a quantity, the end of the entry, which takes the line to the other tab, and
 * a scan, from the code until its line is there.
 */
import { fileURLToPath } from 'node:url';
import { browser, end, HERE, ms, newPhone, show, TERMINAL, within } from './measuring.ts';

declare global {
  // What `counting.js` adds to the form.
  function enterCount(): Promise<[key: number, entry: number]>;
  function scanCode(code: string): Promise<number>;
}

/** The first ones warm up and don't count. */
const SCANS = { warmUp: 4, measured: 10 };
const ENTRIES = { warmUp: 1, measured: 5 };

async function measure(lines: number, slowness: number): Promise<string[]> {
  const phone = await newPhone(slowness);
  await phone.start({ open: `sysn/view/store/kupd/StocktakingAdd.ashx?lines=${lines}`, vendor: 'alps' });
  await phone.sees(`未盘点(${lines})`);
  const form = phone.page.locator('body');
  const scans: number[] = [];
  for (let place = 0; place < SCANS.warmUp + SCANS.measured; place++) {
    // The first lines are left to be typed into.
    scans.push(await form.evaluate((_, code) => scanCode(code), `YX-${10020 - place}`));
  }
  const entries: [number, number][] = [];
  for (let place = 0; place < ENTRIES.warmUp + ENTRIES.measured; place++) {
    entries.push(await form.evaluate(() => enterCount()));
  }
  await phone.window.close();
  const counted = entries.slice(ENTRIES.warmUp);
  const times = [counted.map(([key]) => key), counted.map(([, entry]) => entry), scans.slice(SCANS.warmUp)];
  return times.map((some) => ms(within(0.5, some)));
}

await browser.addInitScript({ path: fileURLToPath(new URL('counting.js', import.meta.url)) });
console.log('Stocktaking');
show('lines', 'key', 'entry', 'scan', 'on terminal', 'entry', 'scan');
for (const lines of [20, 2000]) {
  show(String(lines), ...(await measure(lines, HERE)), ...(await measure(lines, TERMINAL)));
}
await end();

/**
 * How the calendar follows the finger: what a movement takes until it is painted, and the step to the next month once the
 * finger has left. A month holds a few plans, or 500.
 */
import { fileURLToPath } from 'node:url';
import { browser, end, HERE, ms, newPhone, show, TERMINAL, within } from './measuring.ts';

declare global {
  // What `pushing.js` adds to the schedule.
  function pushCalendar(way: 1 | -1): Promise<[moves: number[], step: number]>;
}

/** There and back; the first ones warm up and don't count. */
const PUSHES = { warmUp: 2, measured: 8 };

async function measure(months: number, slowness: number): Promise<string[]> {
  const phone = await newPhone(slowness);
  const { page } = phone;
  await phone.start({ open: 'sysa/mobilephone/officemanage/plan/schedule.asp' });
  await page.getByLabel('展开月').click();
  for (let month = 0; month < months; month++) await page.getByLabel('下一个').click();
  // The marks of a month come with a day of it.
  await page.locator('.calendar-side:not(.beside) .calendar-day', { hasText: /^15$/ }).click();
  await page.getByRole('listitem').first().waitFor();
  const pushes: [number[], number][] = [];
  for (let count = 0; count < PUSHES.warmUp + PUSHES.measured; count++) {
    const way = count % 2 ? -1 : 1;
    pushes.push(await page.locator('body').evaluate((_, way) => pushCalendar(way), way as 1 | -1));
  }
  await phone.window.close();
  const counted = pushes.slice(PUSHES.warmUp);
  const moves = counted.flatMap(([moves]) => moves);
  const steps = counted.map(([, step]) => step);
  return [within(0.5, moves), within(0.95, moves), within(0.5, steps)].map(ms);
}

await browser.addInitScript({ path: fileURLToPath(new URL('pushing.js', import.meta.url)) });
console.log('Calendar');
show('plans', 'movement', '95 %', 'step', 'on terminal', '95 %', 'step');
for (const [months, plans] of ['few', '500'].entries()) {
  show(plans, ...(await measure(months, HERE)), ...(await measure(months, TERMINAL)));
}
await end();

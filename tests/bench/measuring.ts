/** What the benchmarks in a browser share: the company's server, a browser that doesn't wait, and how times are told. */
import { chromium } from 'playwright-core';
import { startServer } from '../../host/server.ts';
import { findBrowser } from '../../scripts/browser.mjs';
import { Phone } from '../harness/phone.ts';

/** How many times slower than here the processor is; that of a warehouse terminal is six times slower. */
export const HERE = 1;
export const TERMINAL = 6;

const server = await startServer({ port: 0 });
/** With a profile on the disk it keeps compiled scripts, as web views do. */
export const browser = await chromium.launchPersistentContext('', {
  executablePath: findBrowser(),
  args: ['--disable-frame-rate-limit', '--disable-gpu-vsync'],
  viewport: { width: 390, height: 844 },
  reducedMotion: 'reduce',
});

export async function newPhone(slowness: number): Promise<Phone> {
  const phone = new Phone(await browser.newPage(), server.url);
  const session = await browser.newCDPSession(phone.window);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowness });
  return phone;
}

export async function end(): Promise<void> {
  await browser.close();
  await server.close();
}

/** The time below which a part of the times lie. */
export const within = (part: number, times: number[]) =>
  times.toSorted((one, other) => one - other)[Math.floor(part * times.length)]!;

export const show = (...cells: string[]) => console.log(cells.map((cell) => cell.padStart(12)).join(''));
export const ms = (time: number) => `${time.toFixed(time < 100 ? 1 : 0)} ms`;

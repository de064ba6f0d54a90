/**
 * Chromium 70, the oldest web view that the client is built for. It comes packed in a package for Linux; drivers of
 * today don't understand it.
 */
import { createReadStream, createWriteStream, existsSync } from 'node:fs';
import { mkdir, rename } from 'node:fs/promises';
import { createRequire } from 'node:module';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { createBrotliDecompress } from 'node:zlib';
import type { CDPSession, Page } from 'playwright-core';

/** What the drivers of old and new browsers have in common. */
export type AnyPage = Pick<Page, 'close' | 'evaluate' | 'goto' | 'keyboard' | 'on' | 'screenshot'>;
export type AnySession = Pick<CDPSession, 'send'>;

interface OldPage extends AnyPage {
  evaluateOnNewDocument(script: () => void): Promise<void>;
  setViewport(size: { width: number; height: number; hasTouch: boolean }): Promise<void>;
  target(): { createCDPSession(): Promise<AnySession> };
}

export interface OldBrowser {
  newPage(): Promise<OldPage>;
  wsEndpoint(): string;
  close(): Promise<void>;
}

interface OldDriver {
  launch(options: { executablePath: string; args: string[] }): Promise<OldBrowser>;
  connect(options: { browserWSEndpoint: string }): Promise<OldBrowser>;
}

const require = createRequire(import.meta.url);
const driver = require('puppeteer-core') as OldDriver;

const version = 'chromium-70.0.3508.0';
const unpacked = path.resolve('node_modules/.cache', version);

export async function startOldestBrowser(): Promise<OldBrowser | undefined> {
  if (process.platform !== 'linux' || process.arch !== 'x64') return undefined;
  if (!existsSync(unpacked)) await unpack();
  // It refuses to run in a sandbox as root, and shows our own pages only.
  return driver.launch({ executablePath: unpacked, args: ['--no-sandbox'] });
}

async function unpack(): Promise<void> {
  const part = `${unpacked}.${process.pid}`;
  await mkdir(path.dirname(unpacked), { recursive: true });
  await pipeline(
    createReadStream(require.resolve(`chrome-aws-lambda/bin/${version}.br`)),
    createBrotliDecompress(),
    createWriteStream(part, { mode: 0o755 }),
  );
  await rename(part, unpacked);
}

export const connectToOldest = (endpoint: string) => driver.connect({ browserWSEndpoint: endpoint });

/** Draws the pictures below `public/assets/img/`: node build/pictures/draw.mjs */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { findBrowser } from '../../scripts/browser.mjs';
import { icons } from './icons.mjs';
import { scenes } from './scenes.mjs';

const folder = fileURLToPath(new URL('../../public/assets/img/', import.meta.url));

const colours = {
  blue: '#2f7df0',
  orange: '#f0882b',
  green: '#14a276',
  violet: '#7a67ea',
  cyan: '#1399c2',
  red: '#ec5f57',
};

/** White on a tile of the colour; "plain" icons stand without a tile. */
function iconMarkup(colour, shapes) {
  const tile = colours[colour];
  const ink = tile ? '#fff' : '#566074';
  return `
    <style>
      .f { fill: ${ink} }
      .s { fill: ${ink}; fill-opacity: ${tile ? 0.5 : 0.35} }
      .l, .sl { fill: none; stroke: ${ink}; stroke-width: 2.6; stroke-linecap: round; stroke-linejoin: round }
      .sl { stroke-opacity: 0.5 }
    </style>
    <svg width="48" height="48" viewBox="${tile ? '0 0 48 48' : '8 8 32 32'}">
      ${tile ? `<rect width="48" height="48" rx="14" fill="${tile}" />` : ''}${shapes}
    </svg>`;
}

const pictures = [
  ...Object.entries(icons).flatMap(([colour, named]) =>
    Object.entries(named).map(([name, shapes]) => ({
      file: `icos/manager/${name}.png`,
      width: 48,
      height: 48,
      markup: iconMarkup(colour, shapes),
    })),
  ),
  ...scenes.map(({ file, width, height, shapes }) => ({
    file,
    width,
    height,
    markup: `<svg width="${width}" height="${height}">${shapes}</svg>`,
  })),
];

const browser = await chromium.launch({ executablePath: findBrowser() });
const page = await browser.newPage({ deviceScaleFactor: 3 });
for (const { file, width, height, markup } of pictures) {
  await page.setViewportSize({ width, height });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${markup}`);
  mkdirSync(path.dirname(folder + file), { recursive: true });
  await page.screenshot({ path: folder + file, omitBackground: true });
}
await browser.close();

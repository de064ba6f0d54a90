/** Draws the pictures of the client, and those of the host's older pages: node build/pictures/draw.mjs */
import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from 'playwright-core';
import { findBrowser } from '../../scripts/browser.mjs';
import { dashboardPictures } from './dashboard.mjs';
import { icons, tools } from './icons.mjs';
import { scenes } from './scenes.mjs';

/**
 * The closing slash matters, since file names are appended to this as plain text. Names may climb
 * out of the folder: "../../" leads to `public/`, and "../../../" to the root of the project.
 */
const folder = fileURLToPath(new URL('../../public/assets/img/', import.meta.url));

/**
 * The keys are those of `icons`. A colour that is named there but not here would put the word
 * "undefined" into the markup as the fill of the tile.
 */
const colours = {
  blue: '#2f7df0',
  orange: '#f0882b',
  green: '#14a276',
  violet: '#7a67ea',
  cyan: '#1399c2',
  red: '#ec5f57',
};

/**
 * Gives the classes that `icons.mjs` uses their meaning. Soft shapes are white at half opacity, so
 * they take on a tint of the tile's colour, and one set of shapes works on all the colours.
 * Outside the rounded corners the picture stays transparent.
 */
const iconMarkup = (colour, shapes) => `
  <style>
    .f { fill: #fff }
    .s { fill: #fff; fill-opacity: 0.5 }
    .l, .sl { fill: none; stroke: #fff; stroke-width: 2.6; stroke-linecap: round; stroke-linejoin: round }
    .sl { stroke-opacity: 0.5 }
  </style>
  <svg width="48" height="48"><rect width="48" height="48" rx="14" fill="${colour}" />${shapes}</svg>`;

/**
 * The whole drawing is one stroked path, so `lines` has to be path data, not elements. Empty data
 * is valid and gives a fully transparent picture, as for `boxclsx_232` below.
 */
const toolMarkup = (lines, colour = '#1d2433') => `
  <svg width="24" height="24" fill="none" stroke="${colour}" stroke-width="1.9" stroke-linecap="round" stroke-linejoin="round">
    <path d="${lines}" />
  </svg>`;

/** Older pages have a dark bar. Some of them are the host's own. */
const olderPicture = (file, lines, colour = '#fff') => ({
  file: `../../../${file}.png`,
  width: 24,
  height: 24,
  markup: toolMarkup(lines, colour),
});
/**
 * Starts at the root of the project, because `olderPicture` puts "../../../" before it and so
 * leaves `public/assets/img/`.
 */
const hostSkin = 'host/older/skin/default/img';
const BACK = 'M15 5l-7 7 7 7';

/**
 * Brings all sources into one form, a file with its size and complete markup, which the loop below
 * draws without knowing where it came from. The icons of all colours land in the same folder, so
 * their names must differ across colours as well: a later picture overwrites an earlier one of the
 * same path.
 */
const pictures = [
  ...Object.entries(icons).flatMap(([colour, named]) =>
    Object.entries(named).map(([name, shapes]) => ({
      file: `icos/manager/${name}.png`,
      width: 48,
      height: 48,
      markup: iconMarkup(colours[colour], shapes),
    })),
  ),
  ...Object.entries(tools).map(([name, lines]) => ({
    file: `icos/toolbar/${name}.png`,
    width: 24,
    height: 24,
    markup: toolMarkup(lines),
  })),
  olderPicture('public/view/skin/default/img/icos/toolbar/back', BACK),
  olderPicture(`${hostSkin}/icos/toolbar/back`, BACK),
  olderPicture(`${hostSkin}/icos/toolbar/add`, 'M12 5v14M5 12h14'),
  olderPicture(`${hostSkin}/icos/toolbar/save`, 'M5 12.5l4.5 4.5L19 7.5'),
  olderPicture(`${hostSkin}/boxclsx`, 'M7 7l10 10M17 7L7 17', '#667085'),
  olderPicture(`${hostSkin}/boxclsx_232`, ''),
  olderPicture(`${hostSkin}/pullrefresh1`, 'M12 4v16M6 14l6 6 6-6', '#667085'),
  olderPicture(`${hostSkin}/pullrefresh2`, 'M12 20V4M6 10l6-6 6 6', '#667085'),
  ...[...scenes, ...dashboardPictures].map(({ file, width, height, shapes }) => ({
    file,
    width,
    height,
    markup: `<svg width="${width}" height="${height}">${shapes}</svg>`,
  })),
];

/**
 * `playwright-core` brings no browser along, so the path of an installed one has to be given.
 */
const browser = await chromium.launch({ executablePath: findBrowser() });
/**
 * Draws three pixels for each unit, to stay sharp on dense screens: a picture of 24 by 24 becomes
 * a file of 72 by 72.
 */
const page = await browser.newPage({ deviceScaleFactor: 3 });
for (const { file, width, height, markup } of pictures) {
  // The screenshot takes in just the viewport, so this is what gives the file its size.
  await page.setViewportSize({ width, height });
  // Replaces the whole document, so neither styles nor ids of the picture before remain. Without
  // the reset, the body's default margin would push the drawing 8 units to the right and down, and
  // cut it off at the other side.
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${markup}`);
  // Some folders may not exist yet. With `recursive`, those that do are no error.
  mkdirSync(path.dirname(folder + file), { recursive: true });
  // Leaves out the white page behind the drawing; otherwise rounded corners and the gaps between
  // lines would be white on any ground.
  await page.screenshot({ path: folder + file, omitBackground: true });
}
// The browser is a process of its own, and stays open until it is told to close.
await browser.close();

import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import path from 'node:path';

/** It draws no window around a page, which halves the work for many pages. */
const shell = 'chromium-headless-shell';
const names = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'microsoft-edge',
];
const usualPlaces = [
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
];

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

/** The installed browser that stands first among these names, unless the setting CHROMIUM names one. */
function find(...preferred) {
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  const candidates = [
    process.env.CHROMIUM,
    ...preferred.flatMap((name) => folders.map((folder) => path.join(folder, name))),
    ...usualPlaces,
  ];
  return candidates.find((file) => file && isExecutable(file));
}

/** A browser as people have it: speed is measured there. */
export const findBrowser = () => find(...names, shell);

/** The browser that the page flows drive. */
export const findFlowBrowser = () => find(shell, ...names);

/** Finds a browser for the page flows; where this process may, it installs Debian's, the quickest for them. */
export function installFlowBrowser() {
  const found = findFlowBrowser();
  const isBest = found && (found === process.env.CHROMIUM || path.basename(found) === shell);
  if (isBest || process.getuid?.() !== 0 || !isExecutable('/usr/bin/apt-get')) return found;
  console.log('Installing Chromium ...');
  const quiet = {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  };
  spawnSync('apt-get', ['update', '-qq'], quiet);
  spawnSync('apt-get', ['install', '-y', '-qq', shell, 'fonts-noto-cjk'], quiet);
  return findFlowBrowser();
}

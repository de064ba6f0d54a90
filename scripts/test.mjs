/** Everything that must hold: types, form, unit tests, the build, and page flows in a real browser. */
import { spawn } from 'node:child_process';
import { installFlowBrowser } from './browser.mjs';
import { installPackages, root, run } from './install.mjs';

installPackages();
const browser = installFlowBrowser();

const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';

/** Runs a script of package.json on the side, and shows what it printed when it ends. */
function side(script) {
  return new Promise((resolve) => {
    const started = Date.now();
    let output = '';
    const child = spawn(npm, ['run', '--silent', script], { cwd: root, shell: process.platform === 'win32' });
    child.stdout.on('data', (text) => (output += text));
    child.stderr.on('data', (text) => (output += text));
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(
        `\n${code === 0 ? '✓' : '✗'} ${script} (${seconds} s)${output.trim() && `\n${output.trim()}`}`,
      );
      resolve(code === 0);
    });
  });
}

const checks = ['types', 'lint', 'unit', 'build'];
const passed = await Promise.all(checks.map(side));
if (passed.includes(false)) {
  console.error(`\nFailed: ${checks.filter((_, index) => !passed[index]).join(', ')}`);
  process.exit(1);
}

if (!browser) {
  console.error(
    'No browser for the page flows: install Chromium or Chrome, or name one in the setting CHROMIUM.',
  );
  process.exit(1);
}
run(npm, ['run', '--silent', 'flows'], { env: { ...process.env, CHROMIUM: browser } });

/** Installs what is missing, builds, and serves the phone with the example company. */
import { execSync } from 'node:child_process';
import { installPackages, root } from './install.mjs';

installPackages();

console.log('Building ...');
try {
  execSync('npm run --silent build', { cwd: root, stdio: 'pipe' });
} catch (error) {
  console.error(`${error.stdout}${error.stderr}`);
  process.exit(1);
}

const { tsImport } = await import('tsx/esm/api');
await tsImport('../host/start.ts', import.meta.url);

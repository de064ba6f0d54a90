/** Installs what is missing, builds, and serves the phone with the example company. */
import { build, installPackages } from './install.mjs';

installPackages();
build();

const { tsImport } = await import('tsx/esm/api');
await tsImport('../host/start.ts', import.meta.url);

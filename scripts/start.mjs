/** Installs what is missing, builds, and serves the phone with the example company. */
import { build, installPackages } from './install.mjs';

const { ERP_URL } = process.env;
if (ERP_URL && !/^https?:\/\//i.test(ERP_URL)) {
  console.error(`ERP_URL has to begin with "http://" or "https://", unlike "${ERP_URL}"`);
  process.exit(1);
}
installPackages();
build();

const { tsImport } = await import('tsx/esm/api');
await tsImport('../host/start.ts', import.meta.url);

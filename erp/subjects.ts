import { readdirSync } from 'node:fs';
import type { Page, Pages } from './framework/page.ts';

/** What a module in the folder of a subject brings when it exports something under these names. */
export interface SubjectModule {
  /** Server pages, and services that pages ask, by their paths below the application's root. */
  pages?: Pages;
}

/** All modules but those of the server itself and of what the subjects share. */
const files = readdirSync(import.meta.dirname, { recursive: true, encoding: 'utf8' })
  .map((file) => `./${file.replaceAll('\\', '/')}`)
  .filter((file) => /^\.\/(?!company|framework)\w+\/.+(?<!\.test)\.ts$/.test(file));

const load = async (file: string) => [file, (await import(file)) as SubjectModule] as const;
const modules = await Promise.all(files.map(load));

/** The page for each path in lower case. */
export const pages = new Map<string, Page>();

for (const [file, { pages: own = {} }] of modules) {
  for (const [path, page] of Object.entries(own)) {
    const name = path.toLowerCase();
    if (pages.has(name)) throw new Error(`${file}: another file has a page for ${path}`);
    pages.set(name, page);
  }
}

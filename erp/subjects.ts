import { readdir } from 'node:fs/promises';
import { addEnglish } from './framework/language.ts';
import type { Page, Pages } from './framework/page.ts';

/** What a module brings when it exports something under these names. */
export interface SubjectModule {
  /** Server pages, and services that pages ask, by their paths below the application's root. */
  pages?: Pages;
  /** English for the texts of its pages, by the Chinese ones. */
  english?: Record<string, string>;
}

/** All modules in the folders of the example company, by their files. */
export async function subjectModules(): Promise<Map<string, SubjectModule>> {
  const files = await readdir(import.meta.dirname, { recursive: true });
  const modules = files
    .map((file) => `./${file.replaceAll('\\', '/')}`)
    .filter((file) => /^\.\/.+\/.+(?<!\.test)\.ts$/.test(file))
    .map(async (file) => [file, (await import(file)) as SubjectModule] as const);
  return new Map(await Promise.all(modules));
}

/** The page for each path in lower case. */
export async function loadPages(): Promise<Map<string, Page>> {
  const found = new Map<string, Page>();
  for (const [file, { pages = {}, english = {} }] of await subjectModules()) {
    addEnglish(english);
    for (const [path, page] of Object.entries(pages)) {
      const name = path.toLowerCase();
      if (found.has(name)) throw new Error(`${file}: another file has a page for ${path}`);
      found.set(name, page);
    }
  }
  return found;
}

import { readdir } from 'node:fs/promises';
import type { Company } from './company/company.ts';
import type { Documents } from './framework/documents.ts';
import { addEnglish } from './framework/language.ts';
import type { Page, Pages } from './framework/page.ts';
import { type Entry, homePages } from './home/home.ts';

/** What a module brings when it exports something under these names. */
export interface SubjectModule {
  /** Server pages, and services that pages ask, by their paths below the application's root. */
  pages?: Pages;
  /** What the home shows of them, under the subject that the module's folder is named after. */
  entries?: Entry[];
  /** Pages for anyone's browser. */
  documents?: Documents;
  /** English for their texts, by the Chinese ones. */
  english?: Record<string, string>;
  /** What there is to scan besides products. */
  codes?(company: Company): { code: string; title: string }[];
}

/** All modules in the folders of the example company, by their files. */
export async function subjectModules(): Promise<[file: string, module: SubjectModule][]> {
  const files = (await readdir(import.meta.dirname, { recursive: true }))
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\/.+(?<!\.test)\.ts$/.test(file))
    .toSorted();
  return Promise.all(files.map(async (file) => [file, await load(`./${file}`)]));
}

const load = (path: string) => import(path) as Promise<SubjectModule>;

/** Puts together what all modules bring; the pages go by their paths in lower case. */
export async function loadSubjects() {
  const pages = new Map<string, Page>();
  const entries = new Map<string, Entry[]>();
  const documents: Documents = {};
  const codes: NonNullable<SubjectModule['codes']>[] = [];

  const addPages = (file: string, added: Pages) => {
    for (const [path, page] of Object.entries(added)) {
      const name = path.toLowerCase();
      if (pages.has(name)) throw new Error(`erp/${file}: another file has a page for ${path}`);
      pages.set(name, page);
    }
  };
  for (const [file, found] of await subjectModules()) {
    const [subject = ''] = file.split('/');
    addPages(file, found.pages ?? {});
    addEnglish(found.english ?? {});
    Object.assign(documents, found.documents);
    for (const entry of found.entries ?? []) {
      const name = entry.subject ?? subject;
      entries.set(name, [...(entries.get(name) ?? []), entry]);
    }
    if (found.codes) codes.push(found.codes);
  }
  addPages('home/home.ts', homePages(entries));
  return { pages, documents, codesOf: (company: Company) => codes.flatMap((codes) => codes(company)) };
}

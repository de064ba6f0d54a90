import type { LanguageObject } from '../../src/shell/page-document.ts';
import { english } from './english.ts';

const translations: Record<string, string | undefined> = english;

/** The texts of the client in a language, as the phone keeps them for its pages. */
export const language = (type: string): LanguageObject =>
  type === 'en'
    ? { languageType: 'en', languageList: JSON.stringify(english) }
    : { languageType: 'cn', languageList: '{}' };

/** The same answer with its labels in English, those in scripts too; names and notes stay as they are. */
export const inEnglish = <T>(answer: T): T =>
  JSON.parse(JSON.stringify(answer, (_, value) => translate(value))) as T;

function translate(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  const quoted = (text: string, inside: string) =>
    translations[inside] ? JSON.stringify(translations[inside]) : text;
  // Messages name what they are about behind a colon.
  const [message = '', ...objects] = value.split('：');
  return translations[message]
    ? [translations[message], ...objects].join(': ')
    : value.replace(/"([^"\\]*)"/g, quoted);
}

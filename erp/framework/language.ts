import type { LanguageObject } from '../../src/shell/page-document.ts';
import type { PageRequest } from './page.ts';

/** English by the Chinese text. */
const english: Record<string, string | undefined> = {};

export const addEnglish = (words: Record<string, string>) => Object.assign(english, words);

/** A word that stands in markup, in the user's language. */
export const inMarkup = ({ session }: PageRequest, word: string): string =>
  (!session.isChinese && english[word]) || word;

/** The texts of the client in a language, as the phone keeps them for its pages. */
export const language = (type: string): LanguageObject =>
  type === 'en'
    ? { languageType: 'en', languageList: JSON.stringify(english) }
    : { languageType: 'cn', languageList: '{}' };

/** The same answer with its labels in English, those in scripts too; names and notes stay as they are. */
export const inEnglish = <T>(answer: T): T =>
  JSON.parse(JSON.stringify(answer, (_, value) => translate(value))) as T;

/** How much there is of a product. Models and dates may end in the words for other units. */
const measured = /^([\d.]+) ?([个套米台支根把片卷盒箱])$/;

/** A text in English, if there is one. */
function translated(text: string): string | undefined {
  const [, quantity, unit = ''] = measured.exec(text) ?? [];
  return english[unit] ? `${quantity} ${english[unit]}` : english[text];
}

function translate(value: unknown): unknown {
  if (typeof value !== 'string') return value;
  const quoted = (text: string, inside: string) => {
    const word = translated(inside);
    return word ? JSON.stringify(word) : text;
  };
  // Messages name what they are about behind a colon.
  const [message = '', ...objects] = value.split('：');
  const told = translated(message);
  return told ? [told, ...objects].join(': ') : value.replace(/"([^"\\]*)"/g, quoted);
}

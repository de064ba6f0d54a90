/**
 * The client's own texts are written in Chinese and translated when they are shown. The server's documents
 * arrive in the user's language; code that compares them with a Chinese key translates one or the other first.
 */
import { parseJson } from './json';
import type { LanguageObject } from './page-document';
import type { PageWindow } from './surface';

declare global {
  interface Window {
    languageObj: LanguageObject;
    /** The translations that came with the page document. */
    jsonObj: Translations;
    /** The stored language as the page first read it. */
    languageData: string | null;
    getStorageItem(key: string): string | null;
    /** The word in the user's language. */
    loadInternationalWord(word: string): string;
    loadStoregeInternationalWord(word: string): string;
    /** The Chinese text whose translation the word is. */
    loadChineseWord(word: string): string;
    loadStoregeChineseWords(word: string): string;
    /** The field name in the label of a sort option. */
    convertLangSort(label: string): string;
  }
}

type Translations = Record<string, string>;

/** Words of the page document that have their own English text, whatever its list says. */
const fixedWords = new Map([
  ['生产按单领料', 'Production of order-based materials'],
  ['审批记录', 'Approval Record'],
  ['入库申请', 'WH Requ.'],
  ['出库申请', 'Store-Out Request'],
  ['发货申请', 'Shipping Request'],
  ['审核信息', 'Review information'],
  ['共', ''],
]);

const isTranslated = (language: LanguageObject) => language.languageType !== 'cn';

const translate = (list: Translations, word: string) =>
  (Object.prototype.hasOwnProperty.call(list, word) && list[word]) || word;

const translateBack = (list: Translations, word: string) =>
  Object.keys(list).find((chinese) => list[chinese] === word) ?? word;

/** The list of a language object; empty when it has none that can be read. */
export const translationsOf = (language: LanguageObject) =>
  parseJson<Translations>(language.languageList) ?? {};

let parsed: { text: string; language: LanguageObject; list: Translations } | undefined;

/** The language that the host keeps for the user; nothing when there is none. */
export function storedLanguage() {
  const text = window.getStorageItem('language');
  if (!text) return undefined;
  if (parsed?.text !== text) {
    const language = parseJson<LanguageObject>(text) ?? { languageType: 'cn' };
    parsed = { text, language, list: translationsOf(language) };
  }
  return parsed;
}

const documentLanguage = () => (window.__currwin as PageWindow | undefined)?.qvml?.language;

/** The type of the page's language: "cn" for Chinese, also where no language is known. */
export const pageLanguage = () =>
  window.languageObj.languageType || storedLanguage()?.language.languageType || 'cn';

/** The word in the user's language, for the shell's own texts. */
export const t = (word: string) => window.loadInternationalWord(word);

/** Whether a server's text is the word: servers write it in Chinese or in the user's language. */
export const isWord = (text: string | undefined, word: string) => text === word || text === t(word);

/** Words put together as the user's language does it: Chinese has no blanks between them. */
export const phrase = (...words: (string | number | undefined)[]) =>
  words.filter((word) => word !== '').join(pageLanguage() === 'cn' ? '' : ' ');

export const languageMembers = {
  languageObj: {},
  jsonObj: {},
  languageData: '',

  getStorageItem(key) {
    const read = () => window.host?.storage.getItem(key) ?? null;
    if (key !== 'language') return read();
    // An absent language is remembered too; an empty one can still be set.
    if (window.languageData === '' && window.host) window.languageData = read();
    return window.languageData;
  },

  loadInternationalWord(word) {
    if (!documentLanguage()) return window.loadStoregeInternationalWord(word);
    if (!isTranslated(window.languageObj)) return word;
    return fixedWords.get(word) ?? translate(window.jsonObj, word);
  },

  loadStoregeInternationalWord(word) {
    const stored = storedLanguage();
    if (!stored) return word;
    window.languageObj = stored.language;
    return isTranslated(stored.language) ? translate(stored.list, word) : word;
  },

  loadChineseWord(word) {
    if (!window.__currwin) return word;
    if (!documentLanguage()) return window.loadStoregeChineseWords(word);
    return isTranslated(window.languageObj) ? translateBack(window.jsonObj, word) : word;
  },

  loadStoregeChineseWords(word) {
    const stored = storedLanguage();
    return stored && isTranslated(stored.language) ? translateBack(stored.list, word) : word;
  },

  convertLangSort(label) {
    const rises = label.includes(t('(升)')) || label.includes('(rise)');
    const around = ['Sorted by ', 'orted by ', 'Sort by ', t(rises ? '(升)' : '(降)'), t('按'), t('排序')];
    return [...around, rises ? '(rise)' : '(drop)'].reduce((name, part) => name.replace(part, ''), label);
  },
} satisfies Partial<Window>;

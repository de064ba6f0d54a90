import type { BillRecord } from '@/shell/page-document';

/** The title that the page of a bill shows in its top bar. */
export const titleOf = ({ caption, ui }: BillRecord = {}): string => caption || ui?.title || '';

/** Whether a title in the user's language holds a Chinese word, or the word's translation. */
export function titleHolds(title: string | undefined, word: string): boolean {
  if (!title) return false;
  const translated = window.loadInternationalWord(word).toLowerCase();
  return window.loadChineseWord(title).includes(word) || title.toLowerCase().includes(translated);
}

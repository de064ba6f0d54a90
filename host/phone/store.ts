/**
 * The store of texts that all pages share. It lies in the browser's own storage, under names that can't meet
 * those of the pages.
 */
const prefix = 'host-store.';

export const stored = (key: string) => localStorage.getItem(prefix + key);

export const store = (key: string, text: string) => localStorage.setItem(prefix + key, text);

export const forget = (key: string) => localStorage.removeItem(prefix + key);

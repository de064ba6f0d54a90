import { stored } from './store.ts';

/** A text of the phone's own screens, in the user's language where the ERP server has the words for it. */
export function t(text: string): string {
  const { languageList = '{}' } = JSON.parse(stored('language') || '{}') as { languageList?: string };
  return (JSON.parse(languageList) as Record<string, string | undefined>)[text] ?? text;
}

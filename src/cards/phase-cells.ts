/** What the cells of a project's phases hold, on the page of the project and in the list of its phases. */
import { clientHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { CardItem } from './card';

type Row = readonly unknown[];

/** Addresses in scripts and markup count their steps from somewhere else: they begin at the server's root. */
export const pageBelowRoot = (path: string) =>
  clientHostUrl() + path.replace(/\.\.\/|'/g, '').replace(/^\/+/, '');

/** The page that a link in the markup of a cell opens. */
export function openedPage(link?: Element | null): string | undefined {
  const [, path] = /app\.OpenUrl\(\s*["']?([^"',)]*)/.exec(link?.getAttribute('onclick') ?? '') ?? [];
  return path && pageBelowRoot(path);
}

/** The page of the phase itself. Without steps up, it begins at the application's root. */
export const phasePage = (address: string, virpath = '') =>
  address && !address.includes('../') ? virpath + address : address;

/** How much of the bar is filled, in percent, and the number beside it, which may be higher. */
export function progressIn(text: string): { progress: number; progressText: number } {
  const value = Number(text.split('%')[0]) || 0;
  return { progress: Math.min(100, value), progressText: value };
}

/** Buttons that are posted with their row, from a text like "[启动][终止]". `id` is where the rows' identifiers stand. */
export const phaseButtons = (text: string, row: Row, id: number): CardItem[] =>
  text
    .split('][')
    .filter(Boolean)
    .map((entry) => {
      const [label = ''] = entry.replace('[', '').replace(']', '').split(',');
      return {
        text: t(label),
        commitText: label,
        url: 'callback',
        callback: 'sys.listview.handlebtnclick',
        itemId: row[id],
        itemIdIndex: id,
      };
    });

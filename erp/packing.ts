/** Goods are packed into labelled packages. */
import type { Pages } from './framework/page.ts';
import { choicePages } from './packing/choose.ts';
import { packageLists } from './packing/lists.ts';
import { serialPages } from './packing/scan.ts';
import { stationPages } from './packing/station.ts';

/**
 * Merges the page tables of the packing modules into one; for a path that two of them had, the
 * later table would win.
 */
export const pages: Pages = { ...choicePages, ...packageLists, ...serialPages, ...stationPages };

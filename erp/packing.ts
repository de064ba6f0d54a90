/** Goods are packed into labelled packages. */
import type { Pages } from './framework/page.ts';
import { choicePages } from './packing/choose.ts';

export const pages: Pages = { ...choicePages };

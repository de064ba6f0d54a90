/** Cards of material: what was checked for an order, and what is left over in the workshop. */
import type { CardRule } from '@/cards/card-rules';
import { calledLink, markupLink, picture } from '@/cards/card-steps';

export const pictureIn = (column: string): CardRule => [{ column }, picture];

export const links: CardRule = [{}, markupLink, calledLink];

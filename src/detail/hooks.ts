/** Functions of private scripts that the detail page calls when they are defined. */
import type { CardItem } from '@/cards/card';
import type { ListView } from '@/shell/page-document';
import { type PrivateScript, privateScript } from '@/shell/private-script';

declare global {
  interface DetailHooks extends PageHooks {
    /** Gives a copy of a list view as its cards are to show it. */
    Formathtml?(list: ListView): ListView;
    /** Posts a button with its row. */
    buttonRequest?(button: CardItem): void;
    /** Opens the bill for editing. */
    onEdit?(url?: string): void;
  }
}

export const detailHooks = () => window as unknown as DetailHooks;

/** Publishes the private script of a detail page. */
export const detailScript = (script: PrivateScript<DetailHooks>): void => privateScript(script);

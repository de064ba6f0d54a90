/** Functions of private scripts that the detail page calls when they are defined. */
import type { CardItem } from '@/cards/card';
import type { Field, ListView } from '@/shell/page-document';
import { type PrivateScript, privateScript } from '@/shell/private-script';
import type { Consent } from '@/shell/questions';
import type { PhaseCard } from './phases';

declare global {
  interface DetailHooks extends PageHooks {
    /** Gives a copy of a list view as its cards are to show it. */
    Formathtml?(list: ListView): ListView;
    /** The phases of a project. */
    dealPhaseDetails?(field?: Field): PhaseCard[];
    /** Posts a button with its row; again, with the user's answer, when the server has asked a question. */
    buttonRequest?(button: CardItem, consent?: Consent): Promise<void> | void;
    /** Opens the picture or the file that was tapped. */
    previewFile?(event: Event): void;
    /** Opens a picture alone. */
    showImgFun?(address: string): void;
    /** Opens the bill for editing. */
    onEdit?(url?: string): void;
  }
}

export const detailHooks = () => window as unknown as DetailHooks;

/** Publishes the private script of a detail page. */
export const detailScript = (script: PrivateScript<DetailHooks>): void => privateScript(script);

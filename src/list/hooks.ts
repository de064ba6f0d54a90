/**
 * Functions of private scripts that the list page calls when they are defined. Those that are only looked for
 * change the page by being there; nothing else may define them.
 */
import type { CardItem } from '@/cards/card';
import type { BottomButton } from '@/frame/bottom-bar';
import type { PageDocument } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';

declare global {
  interface ListHooks {
    /** Sets the bars and flags of the page up: before it takes its document, and when a newer one has come. */
    dealButtons?(answer: PageDocument): void;
    /** Registers the scanner of a terminal. */
    loadPda?(): void;
    /** Looks for a scanned code in the stock. */
    kcScanSearch?(code: string): void;
    /** Called with every answer, once there are cards. Looked for too: rows may start ticked. */
    showMultiSelect?(): void;
    /** Looked for: rows without a document of their own say nothing when they are tapped. */
    dealPageData1?: unknown;
    /** Looked for: the page scans. */
    AddScanfItem?: unknown;
    /** Posts a button with its row; again, with the consent, when the user has agreed to the server's question. */
    buttonRequest?(button: CardItem, consent?: Consent): void;
    /** Takes every button in the choice of tools for a production report. */
    dealProcessButtons(button: CardItem): void;
    /** Runs a button of the bar at the foot. */
    btmToolsBtnEvent?(button: BottomButton): void;
  }

  interface Window {
    /** The lines that a stock move has chosen so far, and what came with the last product that was added. */
    msgData?: unknown;
    msgDataJson?: string;
  }
}

/**
 * Functions of private scripts that the top bar calls when they are defined, and what it reads of a page. Those
 * that are only looked for change what happens by being there; nothing else may define them.
 */
import type { PageDocument, ToolButton } from '@/shell/page-document';

declare global {
  interface PageHooks {
    // A tap on a tool. Each of the first five takes it over.

    doSaveCommit?(): void;
    multiClick?(): void;
    listTopbarBtnSave?(tool: ToolButton): void;
    showSelectGongxu?(): void;
    selectOk?(): void;
    /** Ends the editing of a detail; looked for too. */
    productfinish?: unknown;
    /** Takes the back control over. */
    bxBackData?(): void;

    // The answer of a command.

    dealSavePageData?(answer: PageDocument | string): void;
    /** Looked for: pages over the camera, which go with it. */
    mobilematerialuseedit?: unknown;
    barcodeIosClose?: unknown;
    /** Looked for: the page goes on with the record that it has just saved. */
    bxBaseEdit?: unknown;

    // Calls of the equipment server.

    /** Opens a page of it. */
    jumpUrl?(path: string): void;
    search?(text: string): void;

    /** Functions of a private script that go by the names of members of `Bill`. */
    bill?: {
      SaveMobileListItemEditPage?(...args: unknown[]): void;
      FormatNumber?: BillMembers['FormatNumber'];
    };
  }

  interface BillMembers {
    /** Looked for: `bill` saves for this page. */
    SaveMobileListItemEditPage?: unknown;
  }

  interface PageRoot {
    /** Confirms the packing of a delivery. */
    commit?(): void;
    /** The base data of a claim is being edited: they are saved as they stand. */
    isBxBaseClick?: boolean;
    /** What a dialog of the page adds to the next command. */
    dialogSureParam?: { key?: string; id?: unknown };
    /** What the server says about deleting the record. */
    deleteInfo?: { needCheck?: boolean; title?: string; content?: string };
  }
}

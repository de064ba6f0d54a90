/**
 * Functions of private scripts that the editor calls when they are defined. Those that are only looked for
 * change the page by being there; nothing else may define them.
 */
import type { CardField, DetailCard } from '@/document/detail-rows';
import type { BillRecord, Cell, Field, FieldOption, Group, ListView } from '@/shell/page-document';

declare global {
  interface FormHooks {
    // While the page starts, in this order (`loadScript` comes first).

    /** May change the bill before the page takes it. */
    readonlyCallback?(bill: BillRecord): void;
    /** Adjusts the bottom bar and the ticks of the rows. */
    bottomBtnContrl?(): void;
    /** Deletes a row; its presence makes the page one for the care of equipment. */
    mxdelete?(card: DetailCard, position: number): void;
    /** Looked for: the page is an andon report. */
    andenginsert?: unknown;
    /** Its presence also makes the page a claim for expenses. */
    dealBxData?(): void;
    DealInitPageData?(): void;
    ShenPiData?(bill: BillRecord): void;
    /** Looked for: the bottom bar shows the bill's own buttons. */
    mesupdatebtn?: unknown;
    /** Called when the page has been drawn. */
    geXingHua?(): void;
    dealBxBtnData?(): void;
    LoadZdyInfo?(): void;
    /** Adds a process to a report of work that is being changed. */
    gongxuchange?(): void;

    // While cards are made, in this order.

    /** May give other groups to make the cards from. */
    getSelectProductCallback?(groups: Group[]): Group[] | null | void;
    dealFeildAttribute?(groups: Group[]): Group[] | null | void;
    clearLvwForManuPlanPre?(): void;
    /** May change the arguments of a cell update. */
    SVR_UpdateCellsValue?(...args: unknown[]): unknown[];
    /** Gives the keeper of new rows. */
    checkHasKuguan?(): Cell;
    /**
     * Takes a row of new cells into the list and gives all its rows; empty cells have no new value. Its presence
     * also makes new link fields show their first link.
     */
    updateListviewRow?(row: Cell[]): Cell[][] | void;
    handleListViewFieldFormathtml?(list: ListView, position: number, field: CardField): void;
    dealList?(list: ListView, quantity: CardField, position: number): void;
    /** May give other cards to show. */
    dealDataAgain?(cards: DetailCard[], index: 0): DetailCard[] | void;
    dealMobilePayBackSureBatchAdd?(): void;
    mxIsSupportEdit?(): void;
    dealFtData?(): void;
    /** While a script has set this, it becomes a copy of a form's only card, and `row` that card's row. */
    originObj?: unknown;
    row?: Cell[];

    // When something happens on the page.

    /** The option that was ticked or unticked last. */
    selectIndex?: FieldOption['v'];

    /** The instalments of a contract were saved on their own page. */
    updatePlan_hk?(plan: { dbname: string; value: unknown }): void;
    backConfirm?(): void;
    selectCarData?(answer: unknown): void;
    changeCallback?(field: Field, position: number): void;
    mxCallback?(answer: unknown): void;
    changeCallbackEvent?(field: Field): void;
    inputtextendResult?(field: Field, position?: number, row?: number): void;
    /** Takes a choice over; the script goes on with the page's own `listCallback`. */
    listCallback?(page: PageRoot, choice: unknown): void;
    ckCallback?(choice: unknown, answer: unknown): void;
    mxFildCallback?(choice: unknown, position: number): void;
  }
}

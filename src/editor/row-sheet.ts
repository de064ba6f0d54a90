/** A sheet with rows to tick, where a code may mean several things. A private script fills and shows it. */
import type { Component } from 'vue';

/** A part of the screen that a private script draws. */
export interface ScriptView {
  view: Component;
  /** The properties of the component. */
  given: object;
}

export interface RowSheetState {
  isOpen: boolean;
  title: string;
  rows?: ScriptView;
  isAllTicked: boolean;
  count: string | number;
}

interface SheetHooks {
  /** Ticks or unticks all rows of the sheet. */
  checkBoxSelect?(isTicked: boolean): void;
  /** Takes the ticked rows. */
  confirmSelect?(): void;
  /** Called when the sheet has closed. */
  closeMxDialog?(): void;
}

declare global {
  interface FormHooks extends SheetHooks {}
  interface ScanHooks extends SheetHooks {}
}

export const newRowSheet = (): RowSheetState => ({
  isOpen: false,
  title: '选择收货明细',
  isAllTicked: false,
  count: '0',
});

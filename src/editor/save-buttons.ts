/** The big button at the foot of the page. It saves through the save tool of the top bar, also while that is hidden. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { EditorPage } from './editor-page';
import { takeTicks } from './row-selection';

declare global {
  interface Window {
    /** The next save goes on with a further bill; the top bar posts this and clears it. */
    doSaveNext?: string;
  }
}

const SAVE = 'bill.dosave';

export interface FootButton {
  text: string;
  run(): void;
  isSecondary?: boolean;
}

/** Runs a tool of the top bar as a tap on it would, and at once: what it posts is collected during the call. */
export function runTool(dbname: string): void {
  const tools = document.querySelectorAll<HTMLElement>('#top-btns [taction]');
  [...tools].find((tool) => tool.getAttribute('taction') === dbname)?.click();
}

/** Whether the page shows the bill's own button that saves. Then there is no need for the big one. */
export function hasOwnSave({ isAndengInsert, bill, bottomTools }: EditorPage): boolean {
  const shown = isAndengInsert ? bill.cmdbuttons : window.mesupdatebtn ? bottomTools.btns : undefined;
  return Boolean(fieldNamed(shown, SAVE));
}

/** Whether the page has the big button, and what it is called. */
export function findSaveTool(page: EditorPage): void {
  const tool = fieldNamed(page.topbar.tools, SAVE);
  const { tickedList } = page;
  if (tickedList) takeTicks(page);
  page.hasCfmBtn = Boolean(tool) && !tickedList;
  if (page.hasCfmBtn && tool?.title) page.cfmBtnText = tool.title;
  window.bottomBtnContrl?.();
}

/** Saves with a mark in the field of a name, which concerns the one save only. */
export function saveMarked({ bill }: EditorPage, name: string): void {
  const marks = fieldsOf(bill.groups).filter(({ dbname }) => dbname === name);
  for (const mark of marks) mark.value = 1;
  runTool(SAVE);
  for (const mark of marks) mark.value = 0;
}

/** Saves, and has the server open the next bill. */
export function saveAndContinue(page: EditorPage, next?: string): void {
  window.doSaveNext = next;
  saveMarked(page, 'iscontinue');
}

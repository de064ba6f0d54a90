/** Deletes rows of the detail list: one, a group of rows, a numbered block, or those that are ticked. */
import type { DetailCard } from '@/document/detail-rows';
import type { Field, ToolButton } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

/** What is deleted when the user agrees. */
export interface PendingDelete {
  item: DetailCard | Field | ToolButton | Record<string, never>;
  index: number;
  /** 0 one row, 1 all rows, 2 a parent row with its children, 3 a numbered block. */
  type: 0 | 1 | 2 | 3;
}

export function askToDelete(_page: EditorPage, _card: DetailCard, _position: number): void {}
export function askToDeleteRow(_page: EditorPage, _position: number): void {}
export function askToDeleteBlock(_page: EditorPage, _cell: Field): void {}

/** The user agreed to what the page's dialog asked. */
export async function sureDelete(_page: EditorPage): Promise<void> {}
export function cancelDelete(_page: EditorPage): void {}

/** Deletes the ticked rows; scripts may ask first. */
export function deleteChosen(_page: EditorPage): void {}
export function deleteSelection(_page: EditorPage): void {}

/** What the server is told of a row, or of all ticked ones. */
export function deletedRow(_page: EditorPage, _position: number): Record<string, unknown> {
  return {};
}
export function deletedRows(_page: EditorPage): Record<string, unknown> {
  return {};
}

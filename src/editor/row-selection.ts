/** The ticks of the cards in edit mode. */
import type { EditorPage } from './editor-page';

export function selectRow(_page: EditorPage, _position: number): void {}

export function selectAll(_page: EditorPage, _isWanted: boolean): void {}

/** Writes the ticks into the rows, on forms whose server reads them there. */
export function writeSelection(_page: EditorPage): void {}

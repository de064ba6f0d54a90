/** Opens a row of the detail list on a page of its own. */
import type { DetailCard } from '@/document/detail-rows';
import type { EditorPage } from './editor-page';

export async function editRow(
  _page: EditorPage,
  _card: DetailCard,
  _position: number,
  _again?: unknown,
): Promise<void> {}

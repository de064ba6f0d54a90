/** Goods that go out: the server looks at the serial numbers of a line each time they change. */
import { placeOf } from '@/document/detail-rows';
import { completeChange } from '@/document/form-changes';
import { rowKeys } from '@/document/row-key';
import { updateShownCell } from '@/editor/cell-updates';
import { type EditorScript, form } from '@/editor/editor-script';
import { scanTask } from '@/editor/scan-posts';
import { runScript } from '@/frame/reply-steps';
import type { Field } from '@/shell/page-document';
import { postRows } from './line-posts';

declare global {
  interface FormHooks {
    /** Takes every change of a cell or a field of the packing station; the sums are not worked out then. */
    packChangeCallbackEvent?(field?: Field, position?: number): void;
  }
}

const SERIALS = 'Xlh';

/**
 * Asks about the numbers of a line. The answer is about these numbers, and names lines by their places: newer numbers
 * have a question of their own, and when lines have left since, this one is asked again.
 */
async function tellSerials(key: string): Promise<void> {
  const { details } = form();
  const rowNow = () => details.rows[details.place(key)];
  const row = rowNow();
  if (!row) return undefined;
  const column = Math.max(0, placeOf(details.list!.headers, SERIALS));
  const numbers = row[column];
  const lines = rowKeys(details.rows);
  const script = await postRows('XlhChangeCallBack', [row], details.position(key), column);
  if (rowNow()?.[column] !== numbers) return undefined;
  const linesNow = rowKeys(details.rows);
  if (lines.some((line, place) => line !== linesNow[place])) return tellSerials(key);
  return runScript(script);
}

export const serialChanges: EditorScript = {
  hooks: {
    packChangeCallbackEvent(field, position = -1) {
      const { details } = form();
      const key = details.keyAt(position);
      if (field?.dbname !== SERIALS || !key) return;
      details.set(key, SERIALS, field.value);
      // The package isn't saved before the server has seen them.
      void completeChange(`${SERIALS} ${key}`, () => scanTask(() => tellSerials(key)));
    },
  },
  commands: { 'ListView.SVR_UpdateCellsValue': updateShownCell },
};

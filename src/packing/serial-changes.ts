/** Goods that go out: the server looks at the serial numbers of a line each time they change. */
import { placeOf } from '@/document/detail-rows';
import { completeChange } from '@/document/form-changes';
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

/** The line may have moved, or left, since its numbers were entered. */
async function tellSerials(key: string): Promise<void> {
  const { details } = form();
  const place = details.position(key);
  const row = details.rows[details.place(key)];
  if (!row) return;
  const column = Math.max(0, placeOf(details.list!.headers, SERIALS));
  runScript(await postRows('XlhChangeCallBack', [row], place, column));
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

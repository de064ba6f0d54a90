/** The first form of a claim for expenses: what it is about. It stays open below the claim until that is done. */
import { type EditorScript, form } from '@/editor/editor-script';
import { currentWindow } from '@/shell/surface';
import type { ExpensePage } from './expense-page';

export const claimStart = (): EditorScript => ({
  hooks: {
    loadScript() {
      Object.assign(form() as ExpensePage, { isSelfEditBtn: true, isBxFirst: true });
      app.addMessageEvent('closeFirstStep', () => {
        app.RefreshPage('opener');
        currentWindow()?.close();
      });
    },
    // Saved once more, it is the same claim.
    bxBaseEdit() {},
  },
});

import type { EditorPage } from '@/editor/editor-page';
import { privateScript } from '@/shell/private-script';

privateScript({
  hooks: {
    /** The lines of a submitted order are only read: no buttons wait behind them. */
    loadScript() {
      (newApp as EditorPage).isSuportSideslip = false;
    },
  },
});

import { editorScript, form } from '@/editor/editor-script';

editorScript({
  hooks: {
    /** The lines of a submitted order are only read: no buttons wait behind them. */
    loadScript() {
      form().isSuportSideslip = false;
    },
  },
});

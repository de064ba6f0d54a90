import { editorScript } from '@/editor/editor-script';

editorScript({
  commands: {
    /** The folder of invoices learns what folders there are. */
    updateFolder(list: string, folders: unknown) {
      if (list === 'ListFolder') app.sendMessage(list, folders);
    },
  },
});

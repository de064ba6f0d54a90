/** An approval in purchasing is carried out: its lines are only read. */
import { editorScript, form } from '@/editor/editor-script';

editorScript({
  hooks: {
    loadScript: () => void Object.assign(form(), { isHideEdit: true, isHideDelete: true }),
  },
});

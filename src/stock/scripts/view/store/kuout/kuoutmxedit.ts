import { editorScript } from '@/editor/editor-script';
import { dispatchLineEditor } from '@/stock/stock-out-line-editor';

editorScript(dispatchLineEditor());
// The field for assigned stock looks for it.
editorScript({ hooks: { kuoutmxedit() {} } });

import { editorScript } from '@/editor/editor-script';
import { dispatchLineEditor } from '@/stock/stock-out-line-editor';

editorScript(dispatchLineEditor());

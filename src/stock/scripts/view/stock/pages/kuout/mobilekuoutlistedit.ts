import { editorScript } from '@/editor/editor-script';
import { requestLineEditor } from '@/stock/stock-out-line-editor';

editorScript(requestLineEditor());

import { editorScript } from '@/editor/editor-script';
import { lineEditor } from '@/stock/line-editor';
import { lineOfList } from '@/stock/line-rules';

editorScript(lineEditor(lineOfList));

import { editorScript } from '@/editor/editor-script';
import { lineEditor } from '@/stock/line-editor';
import { lineOfApplication } from '@/stock/line-rules';

editorScript(lineEditor(lineOfApplication));

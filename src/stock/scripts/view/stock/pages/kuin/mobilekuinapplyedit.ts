import { editorScript } from '@/editor/editor-script';
import { lineEditor } from '@/stock/line-editor';
import { lineOfApplication } from '@/stock/line-sums';

editorScript(lineEditor(lineOfApplication));

import { editorScript } from '@/editor/editor-script';
import { lineEditor } from '@/stock/line-editor';
import { lineOfStockIn } from '@/stock/line-rules';

editorScript(lineEditor(lineOfStockIn));

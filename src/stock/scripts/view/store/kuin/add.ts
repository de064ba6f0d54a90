import { editorScript } from '@/editor/editor-script';
import { stockInAdd } from '@/stock/stock-in-add';

editorScript(stockInAdd());

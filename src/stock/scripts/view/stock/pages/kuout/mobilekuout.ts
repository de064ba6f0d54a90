import { editorScript } from '@/editor/editor-script';
import { stockOutApplication } from '@/stock/stock-out-form';

editorScript(stockOutApplication());

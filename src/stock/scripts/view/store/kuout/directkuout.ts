import { editorScript } from '@/editor/editor-script';
import { directStockOut } from '@/stock/stock-out-form';

editorScript(directStockOut());

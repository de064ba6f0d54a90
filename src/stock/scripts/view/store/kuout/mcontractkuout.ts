import { editorScript } from '@/editor/editor-script';
import { contractStockOut } from '@/stock/contract-stock-out';

editorScript(contractStockOut());

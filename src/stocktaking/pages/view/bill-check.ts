import { editorScript } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { countForm } from '@/stocktaking/count-form';
import { StockCount } from '@/stocktaking/stock-count';

openForm(new StockCount());
editorScript(countForm());

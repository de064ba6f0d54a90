/*
 * Opens the form of a count with its own fields, then hands the editor the script for it.
 */
import { editorScript } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { countFields } from '@/stocktaking/count-fields';
import { countForm } from '@/stocktaking/count-form';
import { StockCount } from '@/stocktaking/stock-count';

openForm(new StockCount(), undefined, {}, countFields);
editorScript(countForm());

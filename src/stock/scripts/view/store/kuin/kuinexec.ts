import { editorScript } from '@/editor/editor-script';
import { stockInConfirmation } from '@/stock/confirmation-script';

editorScript(stockInConfirmation());

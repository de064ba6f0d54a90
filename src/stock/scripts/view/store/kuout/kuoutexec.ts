import { editorScript } from '@/editor/editor-script';
import { stockOutConfirmation } from '@/stock/confirmation-script';

editorScript(stockOutConfirmation());

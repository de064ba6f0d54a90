import { editorScript } from '@/editor/editor-script';
import { batchForm } from '@/finance/receipt-plans';

editorScript(batchForm());

import { editorScript } from '@/editor/editor-script';
import { receiptForm } from '@/purchase/receipt-form';

editorScript(receiptForm());

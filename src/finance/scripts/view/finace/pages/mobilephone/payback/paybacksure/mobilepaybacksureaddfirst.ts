import { editorScript } from '@/editor/editor-script';
import { firstStep } from '@/finance/receipt-accounts';

editorScript(firstStep());

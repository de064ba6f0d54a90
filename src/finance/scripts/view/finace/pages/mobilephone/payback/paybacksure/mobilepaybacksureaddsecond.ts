import { editorScript } from '@/editor/editor-script';
import { secondStep } from '@/finance/receipt-plans';

editorScript(secondStep());

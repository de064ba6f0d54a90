import { editorScript } from '@/editor/editor-script';
import { payables } from '@/finance/deductions';

editorScript(payables());

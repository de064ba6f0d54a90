import { editorScript } from '@/editor/editor-script';
import { expenseLine } from '@/finance/apply-lines';

editorScript(expenseLine());

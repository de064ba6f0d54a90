import { editorScript } from '@/editor/editor-script';
import { expenseApplication } from '@/finance/apply-lines';

editorScript(expenseApplication());

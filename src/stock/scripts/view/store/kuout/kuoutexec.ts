import { editorScript } from '@/editor/editor-script';
import { confirmationScript, goesOut } from '@/stock/confirmation-script';

editorScript(confirmationScript(goesOut));

/*
 * Hands paybackScript to the editor as it is, without calling it.
 */
import { editorScript } from '@/editor/editor-script';
import { paybackScript } from '@/sales/payback-script';

editorScript(paybackScript);

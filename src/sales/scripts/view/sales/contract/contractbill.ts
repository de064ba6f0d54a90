/*
 * Runs the editor on the form that contractForm builds on loading.
 */
import { editorScript } from '@/editor/editor-script';
import { contractForm } from '@/sales/contract-form';

editorScript(contractForm());

/*
 * Runs the editor on a form made by newContractForm, not contractForm.
 */
import { editorScript } from '@/editor/editor-script';
import { newContractForm } from '@/sales/contract-form';

editorScript(newContractForm());

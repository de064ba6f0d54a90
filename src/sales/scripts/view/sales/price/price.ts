/*
 * Runs the editor on the form that quotationForm builds on loading.
 */
import { editorScript } from '@/editor/editor-script';
import { quotationForm } from '@/sales/quotation-form';

editorScript(quotationForm());

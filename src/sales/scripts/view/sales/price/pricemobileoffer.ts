/*
 * Runs the editor on the form that offerForm builds on loading.
 */
import { editorScript } from '@/editor/editor-script';
import { offerForm } from '@/sales/offer-form';

editorScript(offerForm());

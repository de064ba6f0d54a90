/*
 * Runs the editor on the form that returnForm builds on loading.
 */
import { editorScript } from '@/editor/editor-script';
import { returnForm } from '@/sales/return-form';

editorScript(returnForm());

/*
 * Runs the editor on the return line that returnLine builds.
 */
import { editorScript } from '@/editor/editor-script';
import { returnLine } from '@/sales/return-line';

editorScript(returnLine());

/*
 * Runs the editor on the offer line that offerLine builds.
 */
import { editorScript } from '@/editor/editor-script';
import { offerLine } from '@/sales/offer-line';

editorScript(offerLine());

/*
 * Sets up a form whose two hooks exist but do nothing.
 */
import { editorScript } from '@/editor/editor-script';

editorScript({ hooks: { mesupdatebtn() {}, meshandle() {} } });

/*
 * Loading this module gives the editor the material script for requisitions.
 */
import { editorScript } from '@/editor/editor-script';
import { materialScript, requisition } from '@/engineering/material-script';

editorScript(materialScript(requisition));

/*
 * Loading this module gives the editor the material script for returned material.
 */
import { editorScript } from '@/editor/editor-script';
import { materialReturn, materialScript } from '@/engineering/material-script';

editorScript(materialScript(materialReturn));

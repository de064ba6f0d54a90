/*
 * Loading this module gives the editor the item script for safety checks.
 */
import { editorScript } from '@/editor/editor-script';
import { itemScript, safetyCheck } from '@/engineering/item-list';

editorScript(itemScript(safetyCheck));

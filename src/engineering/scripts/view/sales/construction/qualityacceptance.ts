/*
 * Loading this module gives the editor the item script for acceptance.
 */
import { editorScript } from '@/editor/editor-script';
import { acceptance, itemScript } from '@/engineering/item-list';

editorScript(itemScript(acceptance));

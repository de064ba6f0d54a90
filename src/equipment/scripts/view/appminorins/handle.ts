/*
 * Gives a form the shared hooks for keeping entries and removing lines.
 */
import { editorScript } from '@/editor/editor-script';
import { keepEntry, removeLine } from '@/equipment/equipment-form';

editorScript({ hooks: { mesupdate: keepEntry, mesupdatebtn() {}, mxdelete: removeLine } });

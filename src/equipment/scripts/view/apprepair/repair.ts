/*
 * Sets up a form that removes lines and takes scanned parts as rows.
 */
import { editorScript } from '@/editor/editor-script';
import { removeLine } from '@/equipment/equipment-form';
import { scanPart } from '@/equipment/equipment-scan';

editorScript({ hooks: { mesupdatebtn() {}, mxdelete: removeLine, getResult: scanPart } });

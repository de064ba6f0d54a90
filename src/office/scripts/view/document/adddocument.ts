/*
 * Registers settleFields for the productChange hook and calls listenForReaders, both on import.
 */
import { editorScript } from '@/editor/editor-script';
import { settleFields } from '@/office/document-fields';
import { listenForReaders } from '@/office/document-readers';

editorScript({ hooks: { productChange: settleFields } });
listenForReaders();

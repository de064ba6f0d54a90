/*
 * Runs the editor on the contract line that contractLine builds.
 */
import { editorScript } from '@/editor/editor-script';
import { contractLine } from '@/sales/contract-line';

editorScript(contractLine());

/*
 * Loading this module gives the editor a newly built report script.
 */
import { editorScript } from '@/editor/editor-script';
import { reportScript } from '@/engineering/report-script';

editorScript(reportScript());

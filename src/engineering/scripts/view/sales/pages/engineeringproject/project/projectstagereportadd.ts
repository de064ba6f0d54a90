/*
 * Loading this module gives the editor the script for stage reports.
 */
import { editorScript } from '@/editor/editor-script';
import { stageReport } from '@/engineering/stage-report';

editorScript(stageReport);

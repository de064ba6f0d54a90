import { editorScript } from '@/editor/editor-script';
import { reportScript } from '@/reporting/report-script';

editorScript(reportScript());

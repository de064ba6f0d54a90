import { editorScript } from '@/editor/editor-script';
import { reportScans } from '@/reporting/report-scans';

editorScript(reportScans());

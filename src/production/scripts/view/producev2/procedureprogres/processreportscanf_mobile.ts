import { editorScript } from '@/editor/editor-script';
import { reportScans } from '@/production/report-scans';

editorScript(reportScans());

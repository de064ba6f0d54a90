import { scanScript } from '@/editor/editor-script';
import { reportStart } from '@/reporting/report-start';

scanScript(reportStart());

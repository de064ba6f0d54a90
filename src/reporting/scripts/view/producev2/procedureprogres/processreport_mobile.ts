import { editorScript } from '@/editor/editor-script';
import { processReport } from '@/reporting/process-report';

editorScript(processReport());

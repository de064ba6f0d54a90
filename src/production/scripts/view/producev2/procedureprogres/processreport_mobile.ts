import { editorScript } from '@/editor/editor-script';
import { processReport } from '@/production/process-report';

editorScript(processReport());

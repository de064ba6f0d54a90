import { editorScript } from '@/editor/editor-script';
import { processLinesPage } from '@/quality/production-lines';

editorScript(processLinesPage());

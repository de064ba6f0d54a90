import { editorScript } from '@/editor/editor-script';
import { workOrderLinesPage } from '@/quality/production-lines';

editorScript(workOrderLinesPage);

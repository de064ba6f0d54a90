import { editorScript } from '@/editor/editor-script';
import { batchScan } from '@/quality/batch-scan';

editorScript(batchScan());

import { editorScript } from '@/editor/editor-script';
import { loadingScript } from '@/reporting/loading-script';

editorScript(loadingScript());

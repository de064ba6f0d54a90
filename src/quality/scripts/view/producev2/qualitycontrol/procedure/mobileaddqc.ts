import { editorScript } from '@/editor/editor-script';
import { processForm } from '@/quality/process-form';

editorScript(processForm());

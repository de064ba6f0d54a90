import { editorScript } from '@/editor/editor-script';
import { advances } from '@/finance/deductions';

editorScript(advances());

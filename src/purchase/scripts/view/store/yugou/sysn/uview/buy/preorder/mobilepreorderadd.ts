import { editorScript } from '@/editor/editor-script';
import { requestForm } from '@/purchase/request-form';

editorScript(requestForm(false));

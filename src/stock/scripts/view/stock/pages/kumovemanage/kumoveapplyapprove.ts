import { editorScript } from '@/editor/editor-script';
import { moveApproval } from '@/stock/move-form';

editorScript(moveApproval());

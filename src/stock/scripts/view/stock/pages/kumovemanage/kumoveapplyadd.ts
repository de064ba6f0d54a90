import { editorScript } from '@/editor/editor-script';
import { moveApplication, moveForm } from '@/stock/move-form';

editorScript(moveForm(moveApplication));

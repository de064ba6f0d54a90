import { editorScript } from '@/editor/editor-script';
import { accurateMove, moveForm } from '@/stock/move-form';

editorScript(moveForm(accurateMove));

import { editorScript } from '@/editor/editor-script';
import { moveForm, summaryMove } from '@/stock/move-form';

editorScript(moveForm(summaryMove));

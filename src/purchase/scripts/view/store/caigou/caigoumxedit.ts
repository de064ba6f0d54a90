import { editorScript } from '@/editor/editor-script';
import { lineOfOrder } from '@/purchase/line-chain';
import { lineEditor } from '@/purchase/line-editor';

editorScript(lineEditor(lineOfOrder));

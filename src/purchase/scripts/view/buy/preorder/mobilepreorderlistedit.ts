import { editorScript } from '@/editor/editor-script';
import { lineOfRequest } from '@/purchase/line-chain';
import { lineEditor } from '@/purchase/line-editor';

editorScript(lineEditor(lineOfRequest));

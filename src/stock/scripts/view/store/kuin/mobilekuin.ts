import { editorScript } from '@/editor/editor-script';
import { tickedLines } from '@/stock/ticked-lines';

editorScript(tickedLines());

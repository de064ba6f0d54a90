/** The form of a count brings its own functions; a line that is edited has a page of its own. */
import { editorScript } from '@/editor/editor-script';
import { countedLine } from '@/stocktaking/counted-line';

editorScript({ form: countedLine });

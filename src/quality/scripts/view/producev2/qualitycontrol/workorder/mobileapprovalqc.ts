import { editorScript } from '@/editor/editor-script';
import { computeFormulas } from '@/editor/input-end';

editorScript({ hooks: { readonlyCallback: (bill) => computeFormulas(bill?.groups) } });

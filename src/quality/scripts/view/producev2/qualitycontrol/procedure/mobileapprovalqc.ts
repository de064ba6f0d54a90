import { editorScript } from '@/editor/editor-script';
import { showResults } from '@/quality/inspection-approval';

editorScript({ hooks: { ShenPiData: showResults } });

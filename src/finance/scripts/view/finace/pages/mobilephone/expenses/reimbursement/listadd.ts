import { editorScript } from '@/editor/editor-script';
import { claimLine } from '@/finance/claim-line';

editorScript(claimLine());

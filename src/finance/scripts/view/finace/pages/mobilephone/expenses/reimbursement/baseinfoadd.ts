import { editorScript } from '@/editor/editor-script';
import { claimStart } from '@/finance/claim-start';

editorScript(claimStart());

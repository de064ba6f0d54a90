import { editorScript } from '@/editor/editor-script';
import { claimForm } from '@/finance/claim-form';

editorScript(claimForm());

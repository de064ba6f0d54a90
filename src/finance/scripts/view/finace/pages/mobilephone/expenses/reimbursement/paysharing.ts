import { editorScript } from '@/editor/editor-script';
import { costSharing } from '@/finance/cost-sharing';

editorScript(costSharing());

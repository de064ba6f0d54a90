import { editorScript } from '@/editor/editor-script';
import { ConstructionReport } from '@/engineering/construction-report';

editorScript({ form: { page: ConstructionReport } });

import { editorScript } from '@/editor/editor-script';
import { prePlanForm } from '@/production/pre-plan-form';

editorScript(prePlanForm());

import { editorScript } from '@/editor/editor-script';
import { requisitionForm } from '@/production/requisition-form';

editorScript(requisitionForm());

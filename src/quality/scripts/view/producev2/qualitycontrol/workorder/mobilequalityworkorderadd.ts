import { editorScript } from '@/editor/editor-script';
import { workOrderForm } from '@/quality/work-order-form';

editorScript(workOrderForm());

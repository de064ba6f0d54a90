import { editorScript } from '@/editor/editor-script';
import { taskAllocation } from '@/reporting/task-allocation';

editorScript(taskAllocation());

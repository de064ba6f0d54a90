import { editorScript } from '@/editor/editor-script';
import { taskAssignment } from '@/production/task-assignment';

editorScript(taskAssignment());

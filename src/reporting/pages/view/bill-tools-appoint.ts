import { openForm } from '@/editor/open-form';
import { ToolAssignment } from '@/reporting/tool-assignment';
import ToolAssignmentView from '@/reporting/ToolAssignmentView.vue';

openForm(new ToolAssignment(), ToolAssignmentView);

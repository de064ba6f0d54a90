import { openForm, rootFunctions } from '@/editor/open-form';
import { ToolAssignment } from '@/reporting/tool-assignment';
import RowsFormView from '@/reporting/RowsFormView.vue';

openForm(new ToolAssignment(), RowsFormView, rootFunctions('save'));

import { openForm } from '@/editor/open-form';
import { applicationHelpers } from '@/finance/form-helpers';
import FormWithLinesView from '@/finance/FormWithLinesView.vue';
import { RepairForm } from '@/finance/repair-form';

openForm(new RepairForm(), FormWithLinesView);
Object.assign(Bill, applicationHelpers);

import { openForm } from '@/editor/open-form';
import { ApplyForm } from '@/finance/apply-form';
import { applicationHelpers } from '@/finance/form-helpers';
import FormWithLinesView from '@/finance/FormWithLinesView.vue';

openForm(new ApplyForm(), FormWithLinesView);
Object.assign(Bill, applicationHelpers);

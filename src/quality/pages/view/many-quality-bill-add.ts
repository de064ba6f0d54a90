import { openForm } from '@/editor/open-form';
import { BatchForm } from '@/quality/batch-form';
import BatchView from '@/quality/BatchView.vue';

openForm(new BatchForm(), BatchView);

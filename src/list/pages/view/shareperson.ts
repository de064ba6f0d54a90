import { openForm } from '@/editor/open-form';
import { Sharing } from '@/list/sharing';
import PersonFormView from '@/list/PersonFormView.vue';

openForm(new Sharing(), PersonFormView);

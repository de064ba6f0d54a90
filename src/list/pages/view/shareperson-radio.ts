import { openForm } from '@/editor/open-form';
import { Assignment } from '@/list/assignment';
import PersonFormView from '@/list/PersonFormView.vue';

openForm(new Assignment(), PersonFormView);

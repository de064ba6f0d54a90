import { openListPage } from '@/list/open';
import { RowChoice } from '@/list/row-choice';
import RowChoiceView from '@/list/RowChoice.vue';

openListPage(new RowChoice(), RowChoiceView);

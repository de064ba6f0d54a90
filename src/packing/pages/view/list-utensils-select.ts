/*
 * Opens a ToolChoice page as a list, with its own view.
 */
import { openListPage } from '@/list/open';
import { ToolChoice } from '@/packing/tool-choice';
import ToolChoiceView from '@/packing/ToolChoiceView.vue';

openListPage(new ToolChoice(), ToolChoiceView);

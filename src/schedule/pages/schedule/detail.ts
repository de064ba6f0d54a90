/*
 * Opens the page that shows a day's plan, then installs the document helpers and begins.
 */
import { installDocumentHelpers } from '@/document/document';
import { openOwnPage } from '@/own-pages/open';
import { DayPlan } from '@/schedule/day-plan';
import DayPlanView from '@/schedule/DayPlanView.vue';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new DayPlan(), DayPlanView);
installDocumentHelpers();
beginBeforeScript();

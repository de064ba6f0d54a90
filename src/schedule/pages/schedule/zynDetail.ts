/*
 * Opens the page that shows the plan of a longer period, then installs the document helpers and
 * begins.
 */
import { installDocumentHelpers } from '@/document/document';
import { openOwnPage } from '@/own-pages/open';
import { PeriodPlan } from '@/schedule/period-plan';
import PeriodPlanView from '@/schedule/PeriodPlanView.vue';
import { beginBeforeScript } from '@/shell/start';

openOwnPage(new PeriodPlan(), PeriodPlanView);
installDocumentHelpers();
beginBeforeScript();

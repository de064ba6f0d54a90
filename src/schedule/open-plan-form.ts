/*
 * Opens the form for one kind of plan, chosen by its key in planForms, with the components of
 * fields and frame, then installs the document helpers and begins.
 */
import { installDocumentHelpers } from '@/document/document';
import { fieldComponents } from '@/fields/components';
import { frameComponents } from '@/frame/components';
import { openOwnPage } from '@/own-pages/open';
import { beginBeforeScript } from '@/shell/start';
import { PlanForm, planForms } from './plan-form';
import PlanFormView from './PlanFormView.vue';

export function openPlanForm(kind: keyof typeof planForms): void {
  openOwnPage(new PlanForm(planForms[kind]), PlanFormView, { ...fieldComponents, ...frameComponents });
  installDocumentHelpers();
  beginBeforeScript();
}

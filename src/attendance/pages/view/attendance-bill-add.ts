/*
 * Opens an ApplicationForm in its view and begins the page; each change reported to
 * Bill.doFieldCallBack goes to applyCallback of the form in force at that moment.
 */
import { ApplicationForm } from '@/attendance/application-form';
import ApplicationFormView from '@/attendance/ApplicationFormView.vue';
import type { Choice } from '@/editor/field-answers';
import { form } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { beginBeforeScript } from '@/shell/start';

openForm(new ApplicationForm(), ApplicationFormView);
beginBeforeScript();
Bill.doFieldCallBack = (_event, change) => void form().applyCallback(change as Choice);

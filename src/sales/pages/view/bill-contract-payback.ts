/*
 * Opens the plan of instalments as a form; adding, deleting and saving look the plan up by
 * `form()` at the time of the call.
 */
import { form } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { PaybackPlan } from '@/sales/payback-plan';
import { savePlan } from '@/sales/payback-saving';
import PaybackView from '@/sales/PaybackView.vue';

const plan = () => form() as PaybackPlan;
openForm(new PaybackPlan(), PaybackView, {
  add: () => plan().add(),
  sureDeleteCar: () => plan().deleteInstalment(),
  btmToolsBtnEvent: (button) => void savePlan(plan(), button),
});

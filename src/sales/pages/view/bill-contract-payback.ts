import { form } from '@/editor/editor-script';
import { openForm } from '@/editor/open-form';
import { PaybackPlan } from '@/sales/payback-plan';
import PaybackView from '@/sales/PaybackView.vue';

openForm(new PaybackPlan(), PaybackView, { add: () => (form() as PaybackPlan).add() });

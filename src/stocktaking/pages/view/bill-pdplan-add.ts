/*
 * Opens a plan in PlanView and passes its bottom buttons to runButton of window.newApp.
 */
import { openForm } from '@/editor/open-form';
import PlanView from '@/stocktaking/PlanView.vue';
import { StockPlan } from '@/stocktaking/stock-plan';

openForm(new StockPlan(), PlanView, {
  btmToolsBtnEvent: (button) => void (window.newApp as StockPlan).runButton(button),
});

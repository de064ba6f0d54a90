/** The form on which an employee returns a loan, where it leaves its commands to the top bar. */
import type { Choice } from '@/editor/field-answers';
import { SmallForm } from '@/editor/small-form';
import { kindsWithout } from '@/fields/field-kinds';
import { financeKinds } from './finance-form';
import { ChosenLoan } from './loan-page';
import { olderKind } from './required-fields';

export class ReturnPage extends SmallForm {
  override reflect = kindsWithout(financeKinds, 'moneybox', 'editorbox');
  override kindOf = olderKind;
  override formEvents = { listcallback: 'listCallback' };
  private loan = new ChosenLoan();

  override listCallback(choice: Choice) {
    return this.loan.take(this.bill, choice);
  }
}

/** The form on which an employee applies for a loan, or returns one. */
import { nameOf } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { isEmpty } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import { kindsWithout } from '@/fields/field-kinds';
import type { ApproverChoice } from '@/frame/approver-layer';
import type { BillRecord, Field, ToolButton } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { FinanceForm, financeKinds } from './finance-form';
import { problemIn, requiredMembers } from './required-fields';

/** What the fields of a return take from the loan that was chosen. */
const ofLoan = new Map([
  ['catename', 'jkName'],
  ['allmoney', 'moneyleft'],
  ['bz', 'bzName'],
]);

export class ChosenLoan {
  /** The name of the field through which the loan was chosen. */
  private source?: string;

  /** Takes what a choice says of a loan. Others say nothing; but the loan goes when its own field is emptied. */
  take({ groups: [first] = [] }: BillRecord, choice: Choice): undefined {
    const { src } = choice;
    const isLoan = [...ofLoan.values()].some((column) => column in choice);
    if (isLoan) this.source = src && nameOf(src);
    const isGone = !isLoan && src && isEmpty(src.value) && nameOf(src) === this.source;
    for (const field of first?.fields ?? []) {
      const column = ofLoan.get(field.id ?? '');
      if (column && (isGone || column in choice))
        field.value = field.text = cellContent(choice[column]).value as Field['value'];
    }
  }
}

export class LoanPage extends FinanceForm {
  override reflect = kindsWithout(financeKinds, 'moneybox');
  override formEvents = { listcallback: 'listCallback' };
  private loan = new ChosenLoan();

  protected override get problem() {
    return problemIn((this.bill.groups ?? []).slice(0, 1), { ...requiredMembers, money: 'value' });
  }
  btnClick(tool: ToolButton) {
    return this.topBarClick(tool);
  }
  override async confirmClick(choice: ApproverChoice) {
    if (maySave(this)) await super.confirmClick(choice);
  }
  override listCallback(choice: Choice) {
    return this.loan.take(this.bill, choice);
  }
}

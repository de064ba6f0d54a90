/** The form on which an employee applies for a loan, or returns one. */
import { cellContent } from '@/document/cells';
import type { Choice } from '@/editor/field-answers';
import { kindsWithout } from '@/fields/field-kinds';
import type { ApproverChoice } from '@/frame/approver-layer';
import type { BillRecord, Field, ToolButton } from '@/shell/page-document';
import { FinanceForm, financeKinds } from './finance-form';
import { problemIn, requiredMembers } from './required-fields';

/** What the fields of a return take from the loan that was chosen. */
const ofLoan: Record<string, string | undefined> = {
  catename: 'jkName',
  allmoney: 'moneyleft',
  bz: 'bzName',
};

/** Whatever was chosen: fields for which it has nothing are empty then. */
export function takeLoan({ groups: [first] = [] }: BillRecord, choice: Choice): undefined {
  for (const field of first?.fields ?? []) {
    const column = ofLoan[field.id ?? ''];
    if (column) field.value = field.text = cellContent(choice[column]).value as Field['value'];
  }
}

export class LoanPage extends FinanceForm {
  override reflect = kindsWithout(financeKinds, 'moneybox');
  override formEvents = { listcallback: 'listCallback' };

  protected override get problem() {
    return problemIn((this.bill.groups ?? []).slice(0, 1), { ...requiredMembers, money: 'value' });
  }
  btnClick(tool: ToolButton) {
    return this.topBarClick(tool);
  }
  override async confirmClick(choice: ApproverChoice) {
    if (this.commitBillVeriffields()) await super.confirmClick(choice);
  }
  override listCallback(choice: Choice) {
    return takeLoan(this.bill, choice);
  }
}

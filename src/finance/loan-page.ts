/** The form on which an employee applies for a loan, or returns one. */
import { cellContent } from '@/document/cells';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import type { Field } from '@/shell/page-document';

/** What the fields of a return take from the loan that was chosen. */
const ofLoan: Record<string, string | undefined> = {
  catename: 'jkName',
  allmoney: 'moneyleft',
  bz: 'bzName',
};

export class LoanPage extends EditorPage {
  override listCallback(choice: Choice) {
    if (!('jkName' in choice)) return undefined;
    for (const field of this.bill.groups?.[0]?.fields ?? []) {
      const column = ofLoan[field.id ?? ''];
      if (column) field.value = field.text = cellContent(choice[column]).value as Field['value'];
    }
    return undefined;
  }
}

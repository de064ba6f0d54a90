/** The form on which goods come back that a customer has bought. */
import { formValues } from '@/document/bill-values';
import { CardCalculation } from '@/editor/card-calculation';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { savingBar } from '@/frame/bottom-bar';
import { ofReturn } from './line-amounts';
import { ReturnForm } from './sales-forms';

export function returnForm(): EditorScript {
  const scan = new FormScan({
    fromtype: 'ContractthBill',
    message: 'contractbillscan',
    // Returns have no page for codes of their own.
    codePage: '../contract/ContractBillScan.ashx?fromtype=ContractthBill',
    query: ['company', 'invoiceType'],
    scanValues: formValues,
    asksPlainly: true,
  });
  const calculation = new CardCalculation(ofReturn);
  return {
    form: { page: ReturnForm },
    hooks: {
      loadScript() {
        scan.follow(form());
        form().bottomTools = savingBar('去结算');
      },
      getIntoScanfPage: () => scan.openCamera(),
      handleFieldFormul: (field, position) => calculation.change(field, position),
    },
    /** The server's script has it called on its desktop page. */
    commands: { clearLvwForTh: () => {} },
  };
}

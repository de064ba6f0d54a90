/** What makes the document editor the form on which goods are asked for, before anybody orders them. */
import { calculate } from '@/document/expressions';
import { fieldCallback } from '@/document/field-callback';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { fixedDecimals } from '@/document/numbers';
import { saveWithApprovers } from '@/editor/approver-save';
import { CardCalculation } from '@/editor/card-calculation';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { savingBar } from '@/frame/bottom-bar';
import type { Field } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { linePrices } from './line-prices';
import { PurchaseForm } from './purchase-form';

/** A field that the company has added: its formula names others of that kind, as in "@!width*2". */
function workOut(field: Field): void {
  const fields = fieldsOf(form().bill.groups);
  const formula = String(field.formula).replace(/@!(\w+)/g, '@$1');
  const result = calculate(formula, (name) => Number(fieldNamed(fields, `!${name}`)?.value) || 0);
  if (result !== undefined) field.value = result;
}

/** Some forms have their scan page show amounts where they do so themselves. */
export function requestForm(showsAmount: boolean): EditorScript {
  const scan = new FormScan({
    fromtype: 'MobilePreOrderAdd',
    message: 'contractbillscan',
    page: 'MobilePreOrderAdd.ashx',
    codePage: 'MobilePreOrderScan.ashx?fromtype=MobilePreOrderAdd',
    query: ['company'],
    ...(showsAmount && { tells: () => ({ isShowBottomCommitMoney: form().isShowBottomCommitMoney }) }),
  });
  const prices = new CardCalculation(linePrices({ price: 'Price1', quantity: 'Num1', amount: 'Money1' }));
  return {
    form: { page: PurchaseForm },
    hooks: {
      loadScript() {
        scan.start(form());
        form().bottomTools = savingBar('保存');
      },
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
      /** The bar shows no amount, before there are lines, either. */
      update() {
        const { info } = form().bottomTools;
        if (info) info.price = 0;
      },
      handleFieldFormul(field, position) {
        if (!fieldCallback(field) && field.formula) workOut(field);
        else prices.change(field, position);
      },
      confirmSp: (choice) => void saveWithApprovers(choice),
    },
    commands: {
      AddScanfItem: () => scan.showLines(),
      clearLvwForPreOrder() {
        const { info } = form().bottomTools;
        if (info) info.price = fixedDecimals(0, Number(windowDocument()?.header?.moneybit ?? 2));
      },
    },
  };
}

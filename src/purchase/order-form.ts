/** What makes the document editor the form of a purchase order. */
import type { DetailCard } from '@/document/detail-rows';
import { CardCalculation } from '@/editor/card-calculation';
import { type EditorScript, form } from '@/editor/editor-script';
import { FormScan } from '@/editor/form-scan';
import { takeBack } from '@/editor/refused-choice';
import { savingBar } from '@/frame/bottom-bar';
import { linePrices } from './line-prices';
import { PurchaseForm } from './purchase-form';

export function orderForm(): EditorScript {
  const scan = new FormScan({
    fromtype: 'caigoubill',
    message: 'contractbillscan',
    page: 'caigoubill.ashx',
    codePage: 'CaiGouBillScan.ashx?fromtype=caigoubill',
    query: ['company', 'invoiceType'],
  });
  const prices = new CardCalculation(
    linePrices({ price: 'priceAfterDiscountTax', quantity: 'num1', amount: 'money1' }),
  );

  /** The page of a line works on what the server knows, so the server learns the lines first. */
  async function openLine(card: DetailCard, position: number): Promise<void> {
    if (await scan.storeFirst()) await form().toEdit(card, position, 1);
  }

  return {
    form: { page: PurchaseForm },
    hooks: {
      loadScript() {
        scan.start(form());
        form().bottomTools = savingBar('去结算');
      },
      getResult: (code) => scan.takeCode(code),
      getIntoScanfPage: () => scan.openCamera(),
      radioChange({ body: { callback } }) {
        if (!callback) return;
        window.dealListview?.(form(), callback.newbill?.groups ?? [], callback);
        window.dealPageData(callback);
      },
      listCallbackConfirmCancel: takeBack,
      getIntoMxEditPage: (card, position) => openLine(card, position),
      handleFieldFormul: (field, position) => prices.change(field, position),
    },
    commands: { AddScanfItem: () => scan.showLines() },
  };
}

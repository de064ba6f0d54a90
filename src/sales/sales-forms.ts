/** Forms of sales, each with what it has beside others. */
import type { AmountColumns } from '@/editor/bottom-totals';
import { type CardStyles, cardStyles, processCards } from '@/editor/card-lists';
import { EditorPage } from '@/editor/editor-page';

export class ContractForm extends EditorPage {
  override amountColumns(): AmountColumns {
    return { quantity: 'num1', price: 'priceAfterTax', amount: 'MoneyAfterTax' };
  }
}

/** Quotations, and sales without a contract. */
export class QuotationForm extends EditorPage {
  override amountColumns(): AmountColumns {
    return { quantity: 'num1', price: 'priceAfterTax', amount: 'money1' };
  }
}

export class ReturnForm extends EditorPage {
  override amountColumns(): AmountColumns {
    return { quantity: 'num1', price: 'PriceIncludeTax', amount: 'MoneyAfterTax' };
  }
}

/** What is repaired, and who goes on with it. */
export class RepairForm extends EditorPage {
  override cardStyles: CardStyles = {
    ...cardStyles,
    nextnodeList: processCards,
    proList: {
      ...processCards,
      events: { ...processCards.events, lvwcallback: 'lwvCallback' },
      isForm: true,
    },
  };
}

/** Products scanned into a stock-in form, which keeps the rest of what the scan page holds. */
import type { BillValues } from '@/document/bill-values';
import { StockScan } from './stock-scan';

const notStored =
  'childrefreshEventbox ScanfButtonBG CkPageType title sort1 ck rkbh ismore intro setmore handlemenuButton priceAfterTax';

export class StockInScan extends StockScan {
  constructor(
    readonly page: string,
    readonly finishText = '扫描完毕',
  ) {
    super();
  }

  lastValues(): BillValues {
    const values = super.lastValues();
    for (const name of notStored.split(' ')) values.delete(name);
    return values;
  }
}

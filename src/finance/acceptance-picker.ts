/** The list on which acceptance bills are chosen for a customer's payment. */
import { t } from '@/shell/language';
import { ListPage } from '@/list/list-page';
import { listViewRules, plainTables } from '@/list/report-cards';
import { amountSum, moneyPlaces } from './amounts';

export const AMOUNT = '收票金额';

export class AcceptancePicker extends ListPage {
  override cardRules = { listview: listViewRules((places) => Number(places) > 0), source: plainTables };
  /** The bar that counts the bills and adds them up. */
  showPayListCheck = false;

  /** What the ticked bills come to. */
  get totalMoney(): string | number {
    const ticked = this.list.filter(({ checked }) => checked);
    const amounts = ticked
      .flatMap(({ fields }) => fields)
      .filter(({ caption }) => caption === t(AMOUNT))
      .map(({ text }) => text as string);
    return ticked.length && amountSum(amounts, moneyPlaces());
  }
  /** Private scripts set it to 0 with each new list, in which nothing is ticked. */
  set totalMoney(_none) {}
}

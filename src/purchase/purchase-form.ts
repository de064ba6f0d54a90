/** The page for forms of purchasing: orders, requests and receipts. */
import { cellContent, isEncoded } from '@/document/cells';
import type { DetailCard } from '@/document/detail-rows';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import type { AmountColumns } from '@/editor/bottom-totals';
import { EditorPage } from '@/editor/editor-page';
import { type FormPlace, isTitled } from '@/editor/form-place';
import { addressValue } from '@/shell/addresses';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';

declare global {
  interface FormHooks {
    /** Takes over on orders: saves the rows, then calls `toEdit` with the flag set. */
    getIntoMxEditPage?(card: DetailCard, position: number, again?: unknown): void;
  }
}

/** Fields of an order that its lines depend on. */
const orderFields = ['fromtype', 'fromid', 'chance', 'sort', 'Date3'];

export class PurchaseForm extends EditorPage {
  private get isOrder(): boolean {
    return this.topbar.topbarTitle.includes(t('采购添加'));
  }
  private get isRequest(): boolean {
    return this.topbar.topbarTitle.includes(t('预购添加'));
  }

  override get linesFollowUser() {
    return isTitled(this, '采购添加');
  }
  override hasCards(place: FormPlace) {
    const { field, group, index } = place;
    return (
      (field.dbname === 'caigoulist' && group.dbname === 'CGDetailsGrouop') ||
      (field.dbname === 'yujihualist' && index === 0) ||
      super.hasCards(place)
    );
  }
  override amountColumns(summed: string): AmountColumns | undefined {
    if (!this.isRequest) return super.amountColumns(summed);
    const quantity = 'Num1';
    if (summed.toLowerCase() === 'money1') return { quantity, price: 'Price1', amount: 'Money1' };
    const columns = super.amountColumns(summed);
    return columns && { ...columns, quantity };
  }
  pickerAddress(address: string): string {
    return this.isRequest ? address.replace('/sysn/SYSA', '/SYSA') : address;
  }

  // The page of a line

  override toEdit(card: DetailCard, position: number, again?: unknown) {
    if (this.isOrder && window.getIntoMxEditPage && !again) {
      return window.getIntoMxEditPage(card, position, again);
    }
    return super.toEdit(card, position, again);
  }
  override lineAddress(url: string): string {
    if (!this.isOrder) return url;
    const values: Record<string, Field['value']> = {};
    for (const { dbname = '', value } of fieldsOf(this.bill.groups)) {
      if (orderFields.includes(dbname)) values[dbname] = value;
    }
    return `${url}${url.includes('?') ? '' : '?'}&exparames=${addressValue(JSON.stringify(values))}`;
  }
  /** The area in which received goods wait. */
  override valuesWithRow(place: number) {
    const list = fieldNamed(fieldsOf(this.bill.groups), 'shouhuolist')?.listview;
    const column = list?.headers.findIndex(({ dbname }) => dbname === 'WaitingAreaID') ?? -1;
    const area = list?.rows[place]?.[column];
    return new Map(isEncoded(area) ? [['WaitingAreaID', String(cellContent(area).value)]] : []);
  }
}

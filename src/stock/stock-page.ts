/** The page for forms of the warehouse: goods that come in, go out, or are moved. */
import { fieldsOf } from '@/document/form-fields';
import { titleHolds } from '@/document/titles';
import { type AmountColumns, amountList } from '@/editor/bottom-totals';
import { EditorPage } from '@/editor/editor-page';
import { type FormPlace, isTitled } from '@/editor/form-place';
import { addressValue, withParameter } from '@/shell/addresses';
import type { ColumnHeader } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';

const ARRIVAL_REQUEST = 'MobileKuinApply.ashx';
const DISPATCH_REQUEST = 'stock/Pages/Kuout/MobileKuout.ashx';

/** Forms on which the places of goods are chosen on the cards. */
const placingForms = ['directkuin.ashx', 'MobileKuin.ashx', '/KuMoveManage/'];
const places = ['WareHousePositionID', 'Ck2', 'InWareHousePositionID'];

export class StockPage extends EditorPage {
  override hasCards(place: FormPlace) {
    const isMove = isTitled(this, '调拨审批', '调拨出库', '调拨入库');
    return (isMove && place.field.uitype === 'listview') || this.isLines(place) || super.hasCards(place);
  }
  /** On requests, the title of a group says that it holds the lines. Two server pages name their lists instead. */
  private isLines({ group }: FormPlace): boolean {
    const { url = '' } = this.qvml;
    const isRequest =
      (isTitled(this, '入库申请') && (this.isScanWindow || !url.includes(`/kuin/${ARRIVAL_REQUEST}`))) ||
      (isTitled(this, '出库申请') && !url.includes(DISPATCH_REQUEST)) ||
      isTitled(this, '发货申请');
    return isRequest && titleHolds(group.title, '明细');
  }

  override get tickedList() {
    return isTitled(this, '出库申请') ? 'kuoutlist' : super.tickedList;
  }
  override get choiceButton() {
    return isTitled(this, '出库申请') ? { text: '申请出库' } : super.choiceButton;
  }
  override amountColumns(summed: string): AmountColumns | undefined {
    const plain = { quantity: 'num1', price: 'price1', amount: 'money1' };
    if (isTitled(this, '直接入库', '直接出库')) return plain;
    const columns = super.amountColumns(summed);
    const hasPrice = amountList(this)?.headers.some(({ dbname }) => dbname === columns?.price);
    // A request may have no price but the plain one.
    return isTitled(this, '出库申请') && summed === 'money1' && !hasPrice ? plain : columns;
  }

  override takesFromCard(column: ColumnHeader) {
    const { uitype, dbname = '' } = column;
    const forms = this.isScanWindow ? placingForms : [...placingForms, ARRIVAL_REQUEST];
    const isPlace = uitype === 'linkbox' && places.includes(dbname);
    return (
      (isPlace && forms.some((form) => currentWindow()?.url?.includes(form))) || super.takesFromCard(column)
    );
  }
  override lineAddress(url: string) {
    if (!url.includes(DISPATCH_REQUEST)) return url;
    return fieldsOf(this.bill.groups)
      .filter(({ dbname }) => dbname === 'company')
      .reduce((address, { value }) => withParameter(address, `company=${addressValue(value)}`), url);
  }
}

/** The quantity of a detail card, with a button for one less and one for one more. */
import { DetailRows } from '@/document/detail-rows';
import { isEmpty } from '@/document/values';
import { t } from '@/shell/language';
import type { Field } from '@/shell/page-document';
import { isPlainNumber } from './input-control';
import { MOST, NumberInput, type Value } from './number-input';

declare global {
  interface PageRoot {
    /** On stock-out pages, the field that holds the rows of the scan list. */
    lvwScanData?: Field | null;
  }
}

export interface QuantityRecord extends Field {
  /** The user is still typing: scripts wait with what they ask the server. */
  isInFocus?: boolean;
  /** What a quantity to return started with. */
  initValue?: Value;
}

/** The list that the cards of the page show: on stock-out pages, that of the tab. */
function shownRows(page: PageRoot): DetailRows {
  if (!Number(page.groupIndex)) return new DetailRows(page);
  return new DetailRows({
    bill: page.bill,
    detailList: page.detailScanList,
    get lvwData() {
      return page.lvwScanData;
    },
    set lvwData(field) {
      page.lvwScanData = field;
    },
  });
}

export class QuantityControl extends NumberInput<QuantityRecord> {
  isChecked = false;
  readonlyDisplays = ['disabled'];
  /** The value that the page was told last. */
  lastValue: Value = '';

  created(): void {
    const { datas } = this;
    if (this.hasPlaces) datas.value = this.fixed(datas.value);
    datas.currentValue = datas.value ?? '';
    this.lastValue = datas.value;
    if (datas.title === t('退料数量')) datas.initValue = datas.value;
  }

  hintNames(): string[] {
    return this.rowHintNames();
  }

  private written(number: number): Value {
    return this.hasPlaces ? this.fixed(number) : Number(number.toPrecision(15));
  }

  // The buttons

  less(): void {
    if (this.readonly) return;
    const { datas } = this;
    const number = (Number(datas.value) || 0) - 1;
    if (!isAbsent(datas.min)) {
      if (Number(datas.min) < 0.01) datas.min = 0;
      if (number <= parseFloat(String(datas.min))) {
        ui.toast(`${t('不可低于下限:下限为')}${datas.min}`);
        return;
      }
    }
    this.settle(this.written(number));
  }

  more(): void {
    if (this.readonly) return;
    const number = (Number(this.datas.value) || 0) + 1;
    ...
  }
}

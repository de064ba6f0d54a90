/**
 * The page with the lines that the sums of a report are made of. Their quantities can be changed, serial numbers chosen,
 * and lines deleted. The script that answers the save tells the report, and ends the page.
 */
import { markRaw } from 'vue';
import { valuesWithList } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { placeOf } from '@/document/detail-rows';
import type { CardCell, FieldCard } from '@/document/field-cards';
import { isEmpty } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import type { FieldRule } from '@/editor/form-place';
import { Sum } from '@/editor/sum';
import { kindsOf, sheetKinds } from '@/fields/field-kinds';
import { mayPost } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import { holdToEnd } from '@/shell/leaving';
import type { Cell, Field, ListView } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';
import FieldCards from './FieldCards.vue';
import { LineForm } from './line-form';
import { writtenQuantity } from './line-quantity';
import { serialColumns } from './report-choices';

const events: FieldEvents<ReportLines> = { changeitem: 'changeItem', listcallback: 'listCallback' };

/** Only the lines show: what else the form holds is the server's. */
const rules: FieldRule[] = markRaw([
  { applies: ({ field }) => Boolean(field.listview), view: FieldCards },
  { applies: () => true },
]);

const isQuantity = ({ uitype }: Field) => uitype === 'changenum' || uitype === 'intbox';
const quantityOf = (card: FieldCard) => card.find(isQuantity);

/** Quantities and serial numbers are in their rows already. */
const isEntered = (cell: CardCell) => !isQuantity(cell) && !((cell.dbname ?? '') in serialColumns);

export class ReportLines extends LineForm {
  override reflect = {
    ...sheetKinds,
    ...kindsOf({ 'pnum-box': ['changenum'], 'detail-buttons': ['ScanfButtonBG'], 'input-text': ['none'] }),
  };
  override cardEvents = events;
  override fieldRules = rules;
  /** The quantity of all lines. */
  totalsum = '0';

  override dealPageData(list: ListView) {
    super.dealPageData(list);
    this.addUp();
  }
  protected override cardOf(list: ListView, row: Cell[]): FieldCard {
    const card = super.cardOf(list, row);
    for (const cell of card) if (cell.uitype === 'none') cell.display ||= 'readonly';
    return card;
  }
  /** What is only read tells the lines apart; the last column is there for the server. */
  override hasComponent({ uitype, display }: Field, place: number): boolean {
    const { length } = this.billList[0] ?? [];
    return uitype !== 'none' || (display !== 'hidden' && place < length - 1);
  }
  private addUp() {
    const sum = new Sum();
    for (const card of this.billList) sum.add(Number(writtenQuantity(quantityOf(card)?.value)));
    this.totalsum = this.billList.length ? writtenQuantity(sum.value) : '0';
    this.checkNumber = `${t('合计')}${t('：')}${this.totalsum}`;
  }

  /** A quantity has changed. Its row has it with the decimals of the page, whatever the input still shows. */
  changeItem({ msg, index = -1 }: { msg: unknown; index?: number }) {
    const card = this.billList[index];
    const place = card && quantityOf(card)?.index;
    const row = this.rowOf(card);
    if (row && place !== undefined) row[place] = writtenQuantity(msg);
    this.addUp();
  }
  override listCallback(choice: Choice) {
    const row = this.rowOf(this.billList[Number(choice.position ?? -1)]);
    if (!row || choice.codeProductID === undefined) return;
    for (const [column, member] of Object.entries(serialColumns)) {
      const place = placeOf(this.lvw!.headers, column);
      const { value } = cellContent(choice[member]);
      // A number without a batch leaves the one that is there.
      if (place >= 0 && !(column === 'BatchID' && isEmpty(value))) row[place] = value ?? '';
    }
  }
  override async deleteItem(card: FieldCard) {
    if (!(await agrees(t('确定要删除吗？')))) return;
    this.remove([card]);
    this.addUp();
  }

  override async save() {
    if (!(await mayPost()) || isRefused()) return;
    for (const card of this.billList) this.write(card, card.filter(isEntered));
    await holdToEnd(this.postSave(plainEnvelope(valuesWithList(this.bill), 'Bill', 'init', 'SysBillSave')));
  }
}

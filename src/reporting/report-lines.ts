/**
 * The page with the lines that the sums of a report are made of. Their quantities can be changed, serial numbers chosen,
 * and lines deleted. The script that answers the save tells the report, and ends the page.
 */
import { valuesWithList } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { placeOf } from '@/document/detail-rows';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { SmallForm } from '@/editor/small-form';
import { Sum } from '@/editor/sum';
import { kindsOf, sheetKinds } from '@/fields/field-kinds';
import { type Command, isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { asksAtOnce, runsScript, tells } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { type LineCard, type LineCell, lineCards, removeLine, writeCell } from './line-cards';
import { writtenQuantity } from './line-quantity';

const events: FieldEvents<ReportLines> = { changeitem: 'changeItem', listcallback: 'listCallback' };

const isQuantity = ({ uitype }: Field) => uitype === 'changenum' || uitype === 'intbox';
const quantityOf = (card: LineCard) => card.find(isQuantity);

/** A chosen serial number: what of it goes into which column. */
const serial = { OriSeralNumber: 'codeProductID', OriSeralNumberTxt: 'codeProduct', BatchID: 'codeBatchID' };

/** Quantities and serial numbers are in their rows already. */
const isEntered = (field: LineCell) => !isQuantity(field) && !((field.dbname ?? '') in serial);

export class ReportLines extends SmallForm {
  override reflect = {
    ...sheetKinds,
    ...kindsOf({ 'pnum-box': ['changenum'], 'detail-buttons': ['ScanfButtonBG'] }),
  };
  readonly lineEvents = events;
  lvw: ListView = { headers: [], rows: [] };
  billList: LineCard[] = [];
  /** The quantity of all lines. */
  totalsum = '0';
  /** The line that the user is asked about. */
  deletePosition = -1;

  get billRows(): Cell[][] {
    return this.lvw.rows;
  }

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const [list] = fieldsOf(this.bill.groups).flatMap(({ listview }) => listview ?? []);
    if (list) this.dealPageData(list);
  }
  dealPageData(list: ListView) {
    this.billList = lineCards(list);
    this.lvw = list;
    this.addUp();
  }
  private addUp() {
    const sum = new Sum();
    for (const card of this.billList) sum.add(Number(writtenQuantity(quantityOf(card)?.value)));
    this.totalsum = this.billList.length ? writtenQuantity(sum.value) : '0';
  }

  /** A quantity has changed. Its row has it with the decimals of the page, whatever the input still shows. */
  changeItem({ msg, index = -1 }: { msg: unknown; index?: number }) {
    const quantity = quantityOf(this.billList[index] ?? []);
    const row = this.billRows[index];
    if (row && quantity?.index !== undefined) row[quantity.index] = writtenQuantity(msg);
    this.addUp();
  }
  override listCallback(choice: Choice) {
    const row = this.billRows[Number(choice.position ?? -1)];
    if (!row || choice.codeProductID === undefined) return;
    for (const [column, member] of Object.entries(serial)) {
      const place = placeOf(this.lvw.headers, column);
      const { value } = cellContent(choice[member]);
      // A number without a batch leaves the one that is there.
      if (place >= 0 && !(column === 'BatchID' && isEmpty(value))) row[place] = value ?? '';
    }
  }

  // Deleting a line

  canDelete(card: LineCard): boolean {
    return card.some(({ dbname, uitype }) => dbname === 'numSum' || uitype === 'changenum');
  }
  deleteItem(_card: LineCard, position: number) {
    this.deletePosition = position;
    this.$refs.dialog?.creatDialog(questionDialog(t('确定要删除吗？')));
  }
  override sureDelete() {
    if (this.deletePosition >= 0) removeLine(this.lvw, this.billList, this.deletePosition);
    this.deletePosition = -1;
    this.addUp();
  }
  override cancelDelete() {
    this.deletePosition = -1;
  }

  async save() {
    if (isBusy()) return;
    for (const field of this.billList.flat()) if (isEntered(field)) writeCell(this.lvw, field);
    const save = (command: Command): Promise<void> =>
      runCommand(command, [asksAtOnce(save), runsScript, tells]);
    const envelope = plainEnvelope(valuesWithList(this.bill), 'Bill', 'init', 'SysBillSave');
    await save({ url: windowDocument()?.url ?? '', envelope, button: {} });
  }
}

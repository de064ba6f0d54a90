/** The lines behind one quantity of a report: how much of it has which serial number, batch or reason. */
import { type BillValues, nameOf } from '@/document/bill-values';
import { placeOf } from '@/document/detail-rows';
import { eventName } from '@/document/field-callback';
import { encodedIn, type FieldCard, fieldCard } from '@/document/field-cards';
import { listViewText } from '@/document/list-view-text';
import { decimalText, withoutThousands } from '@/document/numbers';
import { isEmpty, isSet } from '@/document/values';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { Sum } from '@/editor/sum';
import { kindsOf } from '@/fields/field-kinds';
import { formerValue } from '@/fields/former-values';
import { mayPost } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { agrees } from '@/shell/dialogs';
import { t } from '@/shell/language';
import { holdToEnd } from '@/shell/leaving';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { chosenElement, isSerial, returnedBy, writeSerial } from './report-choices';
import { processKinds } from './report-kinds';
import { layoutValues, reportValues, textsFirst, withLayout } from './report-values';
import { RowsForm } from './rows-form';

const kinds = {
  ...processKinds,
  ...kindsOf({ 'select-box': ['selectbox', 'select'], 'tree-box': ['linkagebox'] }),
  none: undefined,
};

const cardEvents = {
  sumdata: 'sumdata',
  listcallback: 'listCallbackList',
} satisfies FieldEvents<QuantityLines>;

/** What such a page may be about: the column with the quantities, and whether a title speaks of them. */
const subjects = [
  {
    column: 'hgNum',
    label: '合格数量',
    isIn: (title: string) => /Qualified/.test(title) || title.includes(t('合格')),
  },
  { column: 'bfNum', label: '报废数量', isIn: (title: string) => title.includes(t('报废')) },
];

const plain = (cell: Cell): Cell => {
  const encoded = encodedIn(cell);
  return encoded ? (encoded.fieldvalue ?? '') : cell;
};

export class QuantityLines extends RowsForm {
  override reflect = kinds;
  override cardEvents = cardEvents;
  override readonly addText = '新增明细';
  /** A further line begins with these cells. */
  dataList: Cell[] = [];

  override pageReady(document: PageDocument) {
    this.checkNumber = `${t('合格数量')}${t('：')}0.00`;
    super.pageReady(document);
    const { headers = [], rows = [] } = this.lvw ?? {};
    const title = this.bill.ui?.title ?? '';
    this.dataList = rows[0] ? [...rows[0]] : headers.map(() => '');
    for (const { column, label, isIn } of subjects) {
      if (!isIn(title)) continue;
      const place = placeOf(headers, column);
      if (place >= 0) this.dataList[place] = 1;
      this.checkNumber = `${t(label)}${t('：')}0.00`;
    }
    if (rows.length) this.sumdata();
  }

  // The lines

  protected override cardsOf(list: ListView): FieldCard[] {
    const cards = super.cardsOf(list);
    for (const cell of cards.flat()) if (isEmpty(cell.value)) cell.value = cell.defvalue;
    return cards;
  }
  override hasComponent({ nshow }: Field): boolean {
    return isSet(nshow);
  }
  sumdata() {
    const { topbarTitle } = this.topbar;
    const cells = this.billList.flat();
    const isCounted = ({ dbname = '' }: Field) =>
      subjects.some(({ column, isIn }) => isIn(topbarTitle) && dbname.includes(column));
    const counted = cells.filter(isCounted);
    const sum = new Sum();
    for (const { text, value } of counted)
      sum.add(Number(withoutThousands(isEmpty(text) ? value : text)) || 0);
    const { dbname = '' } = counted[counted.length - 1] ?? {};
    const subject = subjects.find(({ column, label }) =>
      counted.length ? dbname.includes(column) : this.checkNumber.includes(t(label)),
    );
    if (subject)
      this.checkNumber = `${t(subject.label)}${t('：')}${decimalText(Number(sum.value.toFixed(8)))}`;
  }
  add() {
    const list = this.lvw;
    if (!list) return;
    this.dataList = this.dataList.map((cell) => encodedIn(cell)?.fieldvalue ?? cell);
    // A serial number counts once.
    const row = list.headers.map((column, place) =>
      column.dbname === 'ID' ? 0 : isSerial(column) ? '' : this.dataList[place],
    );
    const card = fieldCard(list, row);
    for (const cell of card) {
      const { value, text, source } = list.headers[cell.index!]!;
      if (!subjects.some(({ column }) => column === cell.dbname))
        Object.assign(cell, { value, text, source });
    }
    list.rows.push(row);
    this.show([...this.billList, card]);
    this.sumdata();
  }
  override async deleteItem(card: FieldCard) {
    if (!(await agrees(t('确定要删除吗？')))) return;
    this.remove([card]);
    this.sumdata();
  }
  /** A serial number was picked for a line. */
  listCallbackList(picked: Choice & { position?: number }) {
    const card = this.billList[picked.position ?? -1] ?? [];
    const row = this.rowOf(card);
    if (row) writeSerial(this.lvw!, row, card, picked);
  }

  // What the server learns

  override listCallback(choice: Choice) {
    const field = choice.src ?? (choice as Field);
    const event = eventName(field) ?? '';
    const values = () => {
      this.writeLines();
      const held = withLayout(event, reportValues({ order: textsFirst, isWritten: true, isFlat: true }));
      for (const [name, value] of returnedBy(choice)) if (held.has(name)) held.set(name, value);
      return held.set('__RealDomJSON', chosenElement(choice));
    };
    // The choice is judged without the lines. What is typed there while the answer is on its way stands all the same.
    const complete = (posted: BillValues) => posted.set(nameOf(this.listField ?? {}), '');
    return this.ask(
      {
        event: field.dbname ?? '',
        choice,
        command: ['Bill', 'init', 'SYSBillFieldCallBack', event],
        values,
        complete,
      },
      (answer) => {
        this.takeOutcome(answer);
        if (this.billList.length) this.sumdata();
      },
    );
  }
  /** The rows hold serial numbers themselves, and what links show that nobody has changed. */
  private writeLines() {
    this.writeRows((cell) => cell.uitype === 'linkbox' && (isSerial(cell) || !formerValue(cell)));
  }
  /** The text of the list. A choice of 0 is one. */
  getLvwData(list: ListView): string {
    return listViewText(
      list,
      list.rows.map((row) => row.map(plain)),
    );
  }
  override async save() {
    if (!maySave(Bill) || !(await mayPost())) return;
    this.writeLines();
    const [first, second] = this.bill.groups?.[0]?.fields ?? [];
    const values = new Map<string, unknown>([
      [nameOf(first ?? {}), first?.defvalue],
      [nameOf(second ?? {}), 'appendrow'],
      [nameOf(this.listField ?? {}), this.lvw && this.getLvwData(this.lvw)],
      ...layoutValues(),
    ]);
    await holdToEnd(this.postSave(plainEnvelope(values, 'bill', 'init', 'SysBillSave')));
  }
  /** The tools of the top bar have nothing to do here. */
  override topBarClick() {}
}

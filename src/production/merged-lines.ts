/**
 * The lines for which one line of a requisition stands. Their quantities are changed and lines are dropped here; when the
 * server has saved them, the requisition learns what has become of its line.
 */
import { markRaw } from 'vue';
import { type BillValues, nameOf } from '@/document/bill-values';
import type { CardField } from '@/document/detail-rows';
import { fieldNamed, fieldsOf, heldOrShown } from '@/document/form-fields';
import { fixedDecimals, leadingNumber } from '@/document/numbers';
import { rowKeys } from '@/document/row-key';
import { createCard } from '@/editor/card';
import { CardColumns, isNotSupportEditState } from '@/editor/card-columns';
import { EditorPage } from '@/editor/editor-page';
import { editorKinds } from '@/editor/field-kinds';
import type { FieldEvents } from '@/editor/field-events';
import { columnReader } from '@/editor/same-lines';
import { linePlace } from '@/editor/line-page';
import { takeBill } from '@/editor/page-start';
import { Sum } from '@/editor/sum';
import { kindsWithout } from '@/fields/field-kinds';
import { isBusy, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { nothingCame, runsScript } from '@/frame/reply-steps';
import { parseJson } from '@/shell/json';
import { holdPage } from '@/shell/leaving';
import type { Cell, Field, ListView, PageDocument } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { currentWindow } from '@/shell/surface';
import { mergedMessages } from './merged-messages';

/** A cell that is only read: whatever its field makes of the value to show it, the row keeps what has come. */
const onlyRead = (cell: CardField): CardField => ({
  ...cell,
  get outdated() {
    return this.value;
  },
});

/** The time between the texts that go to the fields of single lines. */
const PAUSE = 10;

export class MergedLines extends EditorPage {
  override reflect = markRaw(kindsWithout(editorKinds, 'ScanfButtonCL', 'ScanfButtonSB'));
  /** How much is requisitioned, and how much could still be. */
  totalsum: string | number = 0;
  unTotalsum: string | number = 0;
  /** A requisition that was saved before is being changed. */
  isModify = false;

  get lvw(): ListView | undefined {
    return this.details.list;
  }

  override start(document: PageDocument) {
    this.created();
    this.pageReady(document);
    window.loadScript?.();
  }
  override pageReady(document: PageDocument) {
    this.qvml = document;
    takeBill(this, document.body.bill ?? {});
    this.isModify = Boolean(document.url?.includes('ord='));
    this.dealPageData();
  }

  /** Makes a card of each line, on which all that is shown of it has a field. */
  dealPageData() {
    const lists = fieldsOf(this.bill.groups).filter(({ uitype }) => uitype === 'listview');
    const field = lists[lists.length - 1];
    if (!field?.listview) return;
    const { shown } = new CardColumns(field.listview, { roundsOnce: true });
    this.details.field = field;
    const { rows } = this.details;
    this.details.cards = rowKeys(rows).map((key, place) => ({
      ...createCard(key, 0, key),
      details: shown.map((column) => {
        const cell = column.field(rows[place]!);
        return isNotSupportEditState(cell) ? onlyRead(cell) : cell;
      }),
    }));
    this.sumUp();
  }

  private sumOf(column: string): string {
    this.details.writeCards();
    const { list, rows, cards } = this.details;
    const read = list && fieldNamed(cards[0]?.details, column) && columnReader(list, column);
    const sum = new Sum();
    if (read) for (const row of rows) sum.add(leadingNumber(read(row)) || 0);
    return fixedDecimals(sum.value, Number(this.qvml.header.numberbit) || 0);
  }
  private sumUp() {
    this.updateProduct();
    this.unTotalsum = this.sumOf('unNum1');
  }
  override updateProduct(_field?: Field, _position?: number) {
    this.totalsum = this.sumOf('num1');
  }
  override deleteitem(position: unknown) {
    const card = this.details.cards[Number(position)];
    if (card) this.details.remove([card]);
    this.sumUp();
  }

  async save(): Promise<void> {
    if (isBusy() || !maySave(Bill)) return;
    if (!this.details.cards.length) {
      app.sendMessage(mergedMessages.gone, linePlace());
      return currentWindow()?.close();
    }
    const values: BillValues = new Map(
      fieldsOf(this.bill.groups).map((field) => [
        nameOf(field),
        field.uitype === 'listview' ? this.lvw && Bill.GetLvwData(this.lvw) : heldOrShown(field),
      ]),
    );
    const form = Bill.NetVerGetBillCBParams();
    for (const name of ['__billuiinfo', '__uilayout']) values.set(name, form.get(name));
    const envelope = plainEnvelope(values, 'Bill', 'init', 'SysBillSave');
    const saved = runCommand({ url: this.qvml.url ?? '', envelope, button: {} }, [nothingCame, runsScript]);
    // Who leaves at once has saved all the same: the requisition has yet to hear of it.
    await holdPage(saved);
  }
}

const page = () => window.newApp as MergedLines;

/** The server has saved the lines. Of a single one, the requisition gets all that it holds. */
function saveMergeData(num1: Cell, listData: Cell, listIds: Cell, pIds: Cell, singleData?: string): void {
  const rowIndex = linePlace();
  app.sendMessage(mergedMessages.saved, { num1, listData, listIds, pIds, rowIndex });
  if (page().detailList.length === 1) {
    app.sendMessage(mergedMessages.single, rowIndex);
    const [cells] = parseJson<object[]>(singleData) ?? [];
    if (cells) app.sendMessage(mergedMessages.line, { ...cells, rowIndex });
  }
  currentWindow()?.close();
}

/** A field listens for texts to its line. When lines above it have left, only the name of its own is still right. */
function nameAt(column: string, place: unknown): string {
  const cell = fieldNamed(page().detailList[Number(place)]?.details, column);
  const { eventMsgName: own } = cell ?? {};
  return own && !own.startsWith(`${column}_${String(place)}_`) ? own : `${column}__${String(place)}`;
}

/** Tells the fields of a column what is wrong with their lines, from the last one on. */
function sendLineMessage(column: string, rows: unknown[], texts: string[]): void {
  const last = texts.length - 1;
  if (last < 0) return;
  setTimeout(() => {
    if (rows[last] !== undefined) app.sendMessage(nameAt(column, rows[last]), texts[last]);
    sendLineMessage(column, rows, texts.slice(0, last));
  }, PAUSE * texts.length);
}

function showTexts(_list: unknown, rows: unknown, column: string, text = ''): void {
  if (!page().detailList.length) return ui.toast(text);
  return sendLineMessage(column, String(rows).split(','), text.split('|@@|'));
}

/** What the script of the server's answer may call. */
export const mergedCommands = {
  saveMergeData,
  sendLineMessage,
  'ListView.SVR_ShowCellsVerifyInfo': showTexts,
  'ListView.SVR_ShowCellsVerifyInfoAndScroll': showTexts,
};

/** From the fields of a card. */
export const mergedEvents: FieldEvents<MergedLines> = { inputtextend: 'updateProduct' };

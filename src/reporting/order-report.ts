/**
 * The report of a whole work order: each process has a card, and so has each of its tasks, with who did it, how much of
 * it passed, and when. What follows from an entry, the server works out.
 */
import { toRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { placeOf } from '@/document/detail-rows';
import { type CardCell, cellNamed, type FieldCard, joinCards, plainValue } from '@/document/field-cards';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { rowKeys } from '@/document/row-key';
import { isEmpty, isSet } from '@/document/values';
import type { FieldEvents } from '@/editor/field-events';
import { scanTask } from '@/editor/scan-posts';
import { type ScannedCodes, scannedCodes } from '@/editor/scanned-codes';
import { plainEnvelope } from '@/frame/plain-envelope';
import { t } from '@/shell/language';
import type { Field, FieldLayout, ListView, PageDocument, ToolButton } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import {
  followScan,
  postCode,
  type RowChoice,
  takeChoice,
  tellCell,
  tellDeletion,
  tellWorkers,
} from './order-questions';
import { answerQuestion, askForConsent, saveReport } from './order-saving';
import { lock, processCards, showTools, TOOLS, toolsFor } from './process-cards';
import { addProcess, addTask, deleteRow } from './process-rows';
import { isOrder } from './report-choices';
import { processKinds } from './report-kinds';
import { addressQuery, openPage, pageBeside, wageSharePage } from './report-pages';
import { type EntryQuestion, RowsForm, type TakeAnswer } from './rows-form';

const cardEvents = {
  listcallback: 'listCallback',
  gongxucallback: 'gongxuCallback',
  gongxujumpcallback: 'gongxujumpCallback',
  inputtextend: 'updateData',
  inputtextchange: 'sumvUpdate',
  additem: 'additem',
  deleteitem: 'deleteitem',
  editdetail: 'editdetail',
} satisfies FieldEvents<OrderReport>;

/** The rows and the entries of the form when a question went out, to which its answer refers. */
interface Asked {
  rows: string[];
  entries: Map<CardCell, Field['value']>;
}

/** What tells one piece of work from another: the process, its task, how much there is to report, and if tools are ready. */
const WORK = ['WFPAID', 'TaskID', 'HgNum', 'BfNum', 'IsHasUseTools'];

/** A field of a row, which says where it was tapped. */
type RowField = Field & { position?: number };

export class OrderReport extends RowsForm {
  override reflect = processKinds;
  override cardEvents = cardEvents;
  override readonly addText = '新增工序';
  override readonly alwaysHasCards = true;
  override readonly hint = '支持扫派工单码、返工单码、周转码';
  /** The work order; 0 for none. */
  WAID: string | number = 0;
  /** The work that an order or a code has brought last; nothing when it has to come anew. */
  work = '';
  /** The row for which another page was opened last, and the quantity whose lines that page shows. */
  jumpindex = 0;
  ctbox: CardCell | undefined = undefined;
  /** What the process of a row was before its picker opened. */
  oldWfpaid: NonNullable<PageRoot['oldWfpaid']> = {};
  /** The server asks whether materials are loaded: then saying no is an answer, too. */
  isAboutLoading = false;
  private asked: Asked | undefined = undefined;
  private codes!: ScannedCodes;

  override get hasScanButton() {
    return true;
  }

  override start(document: PageDocument) {
    this.codes = scannedCodes(async (code) => {
      await postCode(this, code);
      // Each code brings an order in the place of the one before: what came of earlier codes doesn't matter any more.
      this.codes.letGo();
    });
    super.start(document);
    app.addMessageEvent<string>('scanBody', (code) => code && this.takeCode(code));
    app.addMessageEvent('scancallback', () => followScan(this));
    app.addMessageEvent<string>('wadetialpagesaved', (sums) => this.takeTotal(String(sums).split('_')[0]!));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.WAID = this.orderField?.defvalue || 0;
    if (this.lvw) this.work = this.workIn(this.lvw);
  }
  private workIn(list: ListView): string {
    const rows = (list.rows ?? []).filter(Boolean);
    const cells = rows.flatMap((row) => WORK.map((name) => plainValue(cellNamed(list, row, name))));
    return [this.WAID, ...cells].join();
  }
  /** An order or a code brings its work. The same once more brings nothing new: what was entered since stands. */
  loadWork(answer: PageDocument) {
    const { work } = this;
    this.loadRefreshData(answer, (list) => {
      this.work = this.workIn(list);
      return this.work === work && this.billList.length > 0;
    });
  }
  get orderField(): Field | undefined {
    return fieldNamed(fieldsOf(this.bill.groups), 'workassignId');
  }
  get orderPicker(): Field | undefined {
    return fieldsOf(this.bill.groups).find(isOrder);
  }
  /** Another order was chosen, but its processes haven't taken the place of those on the page. */
  returnToOrder(order: Field['value'], title: Field['text'] = order) {
    this.WAID = order || 0;
    if (this.orderField) this.orderField.value = order;
    Object.assign(this.orderPicker ?? {}, { value: order, text: title });
  }
  startscan(): Promise<void> {
    return openPage(pageBeside('ProcessReportScanfStart_Mobile.ashx?isWA=1'));
  }
  private takeCode(code: string): void {
    void this.codes.send(code, () => this.takeCode(code));
    this.codes.holdForm();
  }

  // The rows

  protected override cardsOf(list: ListView): FieldCard[] {
    return processCards(list);
  }
  /** What is only carried along has no field, but for the head of a process and the name of a task. */
  override hasComponent({ title = '', uitype, text }: Field, place: number): boolean {
    const isTask = place === 2 && !isEmpty(text) && text !== `${t('任务')}0`;
    return place === 0 || ['任务编号', 'Task No.'].includes(title) || uitype !== 'none' || isTask;
  }
  add() {
    addProcess(this);
  }
  additem({ position = 0 }: RowField) {
    addTask(this, position);
  }
  override deleteitem(cell: RowField) {
    return deleteRow(this, cell);
  }
  /** The server learns that a process has gone. */
  deleteFromServer({ value }: Field) {
    tellDeletion(this, value);
  }
  /** The server answers a question of this page. What it says otherwise follows from a scan. */
  get isAnswered(): boolean {
    return Boolean(this.asked);
  }
  /** The row that an answer names by its place, wherever it stands now, and its card. */
  answeredRow(place: number) {
    const places = joinCards(this.billList, this.billRows);
    const now = this.asked ? rowKeys(toRaw(this.billRows)).indexOf(this.asked.rows[place]!) : place;
    const card = this.billList.find((one) => places.get(toRaw(one)) === now);
    return { row: this.billRows[now], card };
  }
  /** What was entered since the question went out stands. */
  isNewer(cell: CardCell): boolean {
    const { entries } = this.asked ?? {};
    return Boolean(entries?.has(toRaw(cell))) && entries!.get(toRaw(cell)) !== cell.value;
  }

  /** Sets a cell in its row and, where the card shows it, there. */
  setCell(card: FieldCard, column: string, value: Field['value']) {
    const row = this.rowOf(card);
    const index = placeOf(this.lvw?.headers ?? [], column);
    if (row && index >= 0) row[index] = value;
    for (const cell of card) if (cell.index === index) cell.value = cell.text = value;
  }
  /** Assigns tools to a row, so many of them; its button knows them as encoded text. */
  setTools(card: FieldCard, tools = '', count = 0, encoded = '') {
    this.setCell(card, 'ToolsJsonResult', tools);
    showTools(card, count, encoded);
  }
  /** The cell of a row has changed: so has what its button for tools leads to. */
  dealNewData(list: ListView, position: number) {
    const card = this.billList[position] ?? [];
    const place = card.findIndex(({ dbname }) => dbname === TOOLS);
    const row = this.rowOf(card);
    if (row && place >= 0) card[place] = toolsFor(list, row, card[place]!);
  }

  // What an entry means for the rest

  override ask(question: EntryQuestion, take: TakeAnswer, isNeeded?: () => boolean) {
    let asked: Asked | undefined;
    const complete = (posted: BillValues) => {
      const entries = new Map(this.billList.flat().map((cell) => [toRaw(cell), cell.value]));
      asked = { rows: rowKeys(toRaw(this.billRows)), entries };
      question.complete?.(posted);
    };
    const takeAsAsked = (answer: PageDocument) => {
      this.asked = asked;
      try {
        return take(answer);
      } finally {
        this.asked = undefined;
      }
    };
    return super.ask({ ...question, complete }, takeAsAsked, isNeeded);
  }
  protected override takeBack() {
    super.takeBack();
    this.WAID = this.orderField?.value || 0;
    window.CheckWageCanbeShareForLvw?.();
  }
  override loadRefreshData(answer: PageDocument, isKnown?: (list: ListView) => boolean) {
    super.loadRefreshData(answer, isKnown);
    for (const card of this.billList) lock(this.lvw!, this.rowOf(card)!, card);
    window.CheckWageCanbeShareForLvw?.();
  }
  protected override takeLayout(field: Field, layout: FieldLayout) {
    super.takeLayout(field, layout);
    if (field.dbname === 'workassignId' && layout.newattributes?.length) this.WAID = field.value || 0;
  }
  override listCallback(choice: RowChoice) {
    return takeChoice(this, choice);
  }
  override gongxuCallback(workers: RowField) {
    return tellWorkers(this, workers);
  }
  updateData(cell: Field) {
    if (['HgNum', 'BfNum'].includes(cell.dbname ?? '')) return tellCell(this, cell, 'replaceWA');
    return undefined;
  }
  override sumvUpdate(cell?: Field) {
    if (['ExecDate', 'ExecDateBegin'].includes(cell?.dbname ?? '')) void tellCell(this, cell!, 'none');
  }

  // Pages about a row

  /** Opens a page about a row, which knows the row as the server has answered last. */
  private async openFor(
    position: number,
    page: (held: (name: string) => unknown) => [string, string] | void,
  ) {
    const card = this.billList[position];
    await scanTask(async () => {});
    const row = this.rowOf(card);
    const [url, envelope] = (row && page((name) => cellNamed(this.lvw!, row, name))) ?? [];
    // Rows may have come and gone before the page is there.
    const turnTo = () => (this.jumpindex = this.billList.indexOf(card!)) >= 0;
    if (url) await openPage(url, envelope, turnTo);
  }
  /** How the wages are shared. */
  gongxujumpCallback(rule: Field, position = 0): Promise<void> {
    return this.openFor(position, (held) => {
      const values = new Map([['wplvw', Bill.GetLvwData(this.lvw!)]]);
      const row = { wfpId: held('WFPAID'), TaskId: held('TaskID'), cateIds: held('Cateid') };
      return [wageSharePage({ ...row, wsRole: rule.value }), plainEnvelope(values, 'bill', 'init')];
    });
  }
  /** The lines behind a quantity. */
  editdetail(quantity: CardCell, position = 0): Promise<void> {
    this.jumpindex = position;
    const process = fieldNamed(this.billList[position], 'WFPAID');
    return this.openFor(position, (held) => {
      if (!isSet(held('WFPAID'))) return ui.toast(t('请先选择工序'));
      this.ctbox = quantity;
      const query = addressQuery({
        WAID: this.WAID,
        WFPAID: held('WFPAID'),
        TaskID: held('TaskID'),
        isHg: Number(quantity.dbname === 'HgNum'),
        isBf: Number(quantity.dbname === 'BfNum'),
        procedure: held('WfpaName') || process?.text,
        num: quantity.value,
        ReportingRounding: held('ReportingRounding'),
      });
      return [
        pageBeside(`ProcessReportWAReportDetail_Mobile.ashx?${query}`),
        window.getParams(Bill.NetVerGetBillListCBParams(), 'bill', 'init'),
      ];
    });
  }
  private takeTotal(total: string) {
    const card = this.billList[this.jumpindex];
    const cell = card?.find(({ index }) => index === this.ctbox?.index);
    if (!cell) return;
    cell.value = cell.text = total;
    // What follows from a quantity that is typed, such as the working time, follows from its lines, too.
    void this.updateData(cell);
  }

  // Saving

  override topBarClick(tool: ToolButton = {}) {
    return maySave(Bill) ? this.commitApply(tool) : undefined;
  }
  commitApply(tool: ToolButton) {
    return saveReport(this, tool);
  }
  confirmDialog(answer: string, tool: unknown) {
    askForConsent(this, answer, tool);
  }
  override sureDelete() {
    return answerQuestion(this, '1');
  }
  override cancelDelete() {
    void answerQuestion(this, '0');
  }
}

/**
 * The page on which a delivery of many products is inspected. Each product has a card with what was looked at, and how
 * much of it passed and failed. Orders, tasks and products can be scanned into it, for which it has a private script.
 */
import { markRaw } from 'vue';
import { type BillValues, nameOf } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import type { DetailCard } from '@/document/detail-rows';
import { watchEntered } from '@/document/entries';
import { eventName } from '@/document/field-callback';
import { completeChange, completeSoon, isIncomplete, unlessRefused } from '@/document/form-changes';
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { REFRESH, refreshValues } from '@/document/lines-refresh';
import { listViewText } from '@/document/list-view-text';
import { fixedDecimals } from '@/document/numbers';
import { Act, callbackOf, type Question } from '@/document/questions';
import { rowKey } from '@/document/row-key';
import { rowToEdit } from '@/document/row-requests';
import { askToCheck } from '@/document/seen-choices';
import { isEmpty, isSet } from '@/document/values';
import { type CardListStyle, generalCards } from '@/editor/card-lists';
import DetailLines from '@/editor/DetailList.vue';
import type { Choice } from '@/editor/field-answers';
import { takeDefault } from '@/editor/field-defaults';
import type { FieldEvents } from '@/editor/field-events';
import type { FormPlace } from '@/editor/form-place';
import { bringRows } from '@/editor/row-adding';
import { deleteInTurn } from '@/editor/row-deleting';
import { postForChanges, scanTask } from '@/editor/scan-posts';
import { Sum } from '@/editor/sum';
import { kindsWithout } from '@/fields/field-kinds';
import { isNothing } from '@/fields/input-control';
import { forgetCut } from '@/fields/leave-input';
import { answerName } from '@/fields/picker';
import type { ApproverChoice } from '@/frame/approver-layer';
import { expectClose, mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { noDocumentCame, runScript } from '@/frame/reply-steps';
import { agrees } from '@/shell/dialogs';
import { phrase, t } from '@/shell/language';
import { firstStatement } from '@/shell/literals';
import type { Field, GroupLayout, ListView, PageDocument } from '@/shell/page-document';
import { readsAsSuccess } from '@/shell/requests';
import { maySave } from '@/shell/save-check';
import { currentWindow } from '@/shell/surface';
import { BatchLines } from './batch-lines';
import type { Scanned } from './batch-scan';
import { resultKinds } from './field-kinds';
import { whatIsMissing, whatIsTooLittle } from './field-problems';
import { followsScript, type InspectionSave, saveApproved, saveInspection } from './inspection-save';
import { followInput, numbersFollow } from './inspection-sums';
import { declaresPage, openNextPage } from './next-page';
import { plainValues } from './plain-form';
import { toldEvents, ToldForm } from './told-form';

const events = {
  ...toldEvents,
  inputtextchange: 'inputTextChange',
} satisfies FieldEvents<BatchForm>;

const cards: CardListStyle = { ...generalCards, events, deletesWhileTicking: true };
const rules = markRaw([{ applies: ({ field }: FormPlace) => Boolean(field.listview), view: DetailLines }]);

/** The name under which the products are posted. */
const LINES = 'batchlvf';

const SUBJECT = 'title';

/** What is inspected: an order, and the task for it. */
const sources = ['CaiGouTitle', 'TaskTitle'];

/** Columns of picked rows that go into hidden fields of another name. */
const hiddenFields: Record<string, string | undefined> = { TaskID: 'ID', company: 'GYS', cgOrd: 'ord' };

const isQuantity = ({ dbname = '' }: Field) => dbname.includes('Recnum');

declare global {
  interface FormHooks {
    /** The text in which a list is posted, or only the rows whose places a record names. */
    getLvwData?(list: ListView, places?: Record<string, unknown>): string;
    toPosition?(element?: Element | null): void;
  }
}

/** For private scripts. */
const functions = {
  getLvwData: (list, places) =>
    listViewText(list, places ? list.rows.filter((_, place) => place in places) : list.rows),
  toPosition: (element) => element?.scrollIntoView({ behavior: 'smooth' }),
} satisfies Partial<FormHooks>;

export class BatchForm extends ToldForm {
  override reflect = kindsWithout(resultKinds, 'uploadbox');
  override fieldRules = rules;
  override formEvents = events;
  /** Products are scanned, one after the other. */
  isScanQc = false;
  /** The position of the card that was typed into last. */
  inputID = -1;
  private readonly lines = markRaw(new BatchLines());
  /** The order and the task that the server has sent the products of. */
  private subjects = '';
  /** The server has saved the inspection: its script names the page that follows. */
  next = '';

  override created() {
    super.created();
    Bill.NetVerGetBillCBParams = () => plainValues(this.bill, this.bill.groups?.slice(0, 1));
    Bill.doFieldCallBack = (event, field) => {
      if ((field as Field | undefined)?.callback) void this.listCallback(event, '0');
    };
    numbersFollow(() => this.detailList[this.inputID]?.details ?? []);
    Object.assign(window, functions);
    app.addMessageEvent<Scanned>('scan-childSaveEventbox', (scanned) => void this.saveScanned(scanned));
  }
  override pageReady(document: PageDocument) {
    super.pageReady(document);
    const groups = (this.bill.groups ?? []).slice(0, 2);
    this.bill.groups = groups;
    fieldsOf(groups).forEach(takeDefault);
    const [, lines] = groups;
    if (lines) {
      Object.assign(lines, { caption: t('质检明细'), cmdbuttons: [] });
      // Nothing but the cards is shown of it.
      lines.fields.splice(1);
      this.cardStyles = { [lines.fields[0]?.dbname ?? '']: cards };
    }
    this.subjects = this.subjectsNow;
    this.datasExchange();
    const title = this.topbar.topbarTitle.toLowerCase();
    const isForScans = title.includes(t('扫码')) || title.includes('code scanning');
    this.isScanQc = isForScans && Boolean(window.getIntoScanfPageCaigou);
    if (this.isScanQc) window.getIntoScanfPageCaigou!();
  }

  private get head(): Field[] {
    return this.bill.groups?.[0]?.fields ?? [];
  }

  private get subjectsNow(): string {
    return ['cgOrd', 'TaskID'].map((name) => fieldNamed(this.head, name)?.value).join();
  }

  // The products

  /** Shows the rows as cards. */
  datasExchange() {
    const group = this.bill.groups?.[1];
    const [field] = group?.fields ?? [];
    if (!group || !field?.listview) return;
    this.details.field = field;
    this.lines.show(this.details, this.subjects);
    group.visible = this.detailList.length > 0;
    if (!group.visible && this.isEditModel) this.btnEditFun();
  }
  private listText(): string {
    const { list } = this.details;
    this.lines.write(this.details);
    return (list && Bill.GetLvwData(list)) ?? '';
  }
  /** The products as they are posted when the server is to know them. */
  getGroupListView(): string {
    const text = this.listText();
    this.lines.tell(this.details.rawCards());
    return text;
  }
  areLinesTold(): boolean {
    return this.lines.haveTold(this.details.rawCards());
  }
  /** The post with them has failed. What was entered stays, whatever the server says of it. */
  untellLines() {
    this.lines.untell();
  }
  /** The server begins anew with them. */
  restartLines() {
    this.lines.restart();
  }
  /** How much is inspected of all products; no number while one of them lacks it. */
  getCheckTotalNumber(): number {
    const columns = (this.details.list?.headers ?? []).flatMap((column, at) =>
      isQuantity(column) ? at : [],
    );
    const onCards = this.detailList.flatMap(({ details }) => columns.map((at) => details[at]!));
    const sum = new Sum();
    for (const { value } of [...this.head.filter(isQuantity), ...onCards]) sum.add(parseFloat(String(value)));
    return sum.value;
  }
  get checkNumber(): string {
    const sum = this.getCheckTotalNumber() || 0;
    return `${t('质检总数')}${t('：')}${fixedDecimals(sum, this.qvml.header.numberbit)}`;
  }
  inputTextChange(field: Field, position = -1) {
    this.inputID = position;
    const card = this.detailList[position];
    // Where something is picked for the product, the server is told what its row holds.
    if (card) this.details.set(card, nameOf(field), field.value);
    followInput(field);
  }

  override btnEditFun() {
    super.btnEditFun();
    this.isHideEdit = this.isEditModel;
  }
  override async deleteDetail() {
    const isSure = await agrees(t('确定删除所选明细吗？'));
    const { details } = this;
    const ticked = details.rawCards().filter((_, position) => details.ticks.includes(position));
    if (!isSure) return;
    await this.deleteCards(ticked, (cards) => {
      const rows = cards.map((card) => details.rows[details.place(card)]!);
      const values = Bill.NetVerGetBillCBParams().set(LINES, listViewText(details.list!, rows));
      return window.getParams(values, 'bill', 'init', 'SysBillDelete');
    });
  }
  override deletePd(card: DetailCard) {
    const row: Record<string, string> = {};
    for (const { dbname = '', value } of card.details) row[dbname] = String(value ?? '');
    const values = {
      buttontext: t('删除'),
      listviewid: LINES,
      currrowdata: JSON.stringify(row),
      keyfieldvalue: row.Id,
      __msgId: 'sys.listview.handlebtnclick',
    };
    return this.deleteCards([card], () => window.getParams(values, 'bill', 'init'));
  }
  /** They leave when the server has deleted them. */
  private deleteCards(gone: DetailCard[], envelopeFor: (cards: DetailCard[]) => string): Promise<void> {
    return deleteInTurn(gone.map(({ rowKey }) => rowKey).join(), async () => {
      const cards = gone.flatMap((card) => this.details.current(card) ?? []);
      let isDone = false;
      const remove: ReplyStep = ({ script }) => {
        isDone = true;
        this.details.remove(cards);
        this.datasExchange();
        runScript(script);
      };
      const command = {
        url: this.qvml.url ?? '',
        envelope: envelopeFor(cards),
        button: {},
        changesForm: true,
      };
      await runCommand(command, [noDocumentCame, remove]);
      return isDone;
    });
  }

  /** What a product's result is made up of is entered on a page of its own, which the server keeps. */
  override async toEdit(card: DetailCard) {
    this.hideDetailInfoBox();
    if (!(await mayPost())) return;
    const edited = this.details.current(card);
    if (edited) await scanTask(() => this.openLine(edited));
  }
  private async openLine(card: DetailCard) {
    const { details, lines } = this;
    lines.write(details);
    const values = rowToEdit(details.list!, details.place(card))
      .set('__clientwinid', 'b_i_QCMobileBatchAddashx')
      .set('__clientlvwsign', 'LVW473999')
      .set('__isupdatedModel', '1')
      .set('__listrowindex', '1')
      .set('__selectlistid', fieldNamed(card.details, 'Id')?.value);
    let isTold = false;
    const follow: ReplyStep = async ({ script }) => {
      isTold = true;
      if (script.includes('ui.toast(')) return runScript(script);
      const cbName = answerName(card.rowKey);
      app.addMessageEvent(cbName, (news) => {
        if (news === 'refresh') void this.refresh();
      });
      await openNextPage(script, ({ body }) => Object.assign(body.bill ?? {}, { cbName }));
    };
    lines.tell([card]);
    const envelope = window.getParams(values, 'bill', 'init');
    await runCommand({ url: this.qvml.url ?? '', envelope, button: {} }, [noDocumentCame, follow]);
    if (!isTold) lines.untell();
  }
  private refresh() {
    return completeChange(REFRESH, () => scanTask(() => this.fetchLines()));
  }
  private async fetchLines() {
    const values = refreshValues().set('childrefreshEventbox', 0);
    const command = ['Bill', 'init', 'SYSBillFieldCallBack', REFRESH] as const;
    const answer = await postForChanges(this.qvml.url ?? '', values, ...command);
    if (!showsNotice(answer)) this.takeLines(answer);
  }

  // Changes that concern the rest of the form

  override listCallback(choice: Choice | string, kind?: unknown) {
    if (!choice) return undefined;
    const { src, position } = choice as Choice;
    // What is picked on a card says nothing of the form.
    return super.listCallback(src && position !== undefined ? (src as Choice) : choice, kind);
  }
  /**
   * The fields of the form take what a picked row has under their names. A subject that somebody has written stands,
   * whatever the row is called.
   */
  protected override takePicked(choice: Choice) {
    const subject = fieldNamed(this.head, SUBJECT);
    const { value, text } = subject ?? {};
    const replaced = watchEntered();
    const picked = new Map(Object.keys(choice).map((name) => [name.toLowerCase(), choice[name]]));
    for (const field of this.head) {
      const name = (field.id || nameOf(field)).toLowerCase();
      const value = cellContent(picked.get(name)).value as Field['value'];
      const isChoice = ['selectbox', 'linkbox'].includes(field.uitype ?? '');
      if (isChoice ? !isEmpty(value) : picked.has(name) && name !== 'remark')
        field.value = field.text = value;
      const hidden = choice[hiddenFields[nameOf(field)] ?? ''];
      if (hidden) field.value = field.text = cellContent(hidden).value as Field['value'];
    }
    if (!isEmpty(value) && replaced().has(SUBJECT)) Object.assign(subject!, { value, text });
  }
  /** With a choice, the server begins anew with the products: the page learns first what was entered elsewhere. */
  protected override async tellChoice(question: Question) {
    const complete = (posted: BillValues) => {
      const subject = posted.get(SUBJECT);
      question.complete?.(posted);
      // The form has taken that of a picked row, unless somebody has written one.
      if (subject !== undefined) posted.set(SUBJECT, subject);
    };
    const act = new Act({ ...question, complete }, (answer) => {
      if (typeof answer === 'object' && !showsNotice(answer)) this.takeAnswer(answer, question.event);
    });
    const ask = async () => {
      if (this.lines.areTold) await unlessRefused(() => this.fetchLines());
      this.lines.restart();
      return unlessRefused(() => act.ask());
    };
    await completeSoon(question.event, () => scanTask(ask));
  }
  /** Takes what follows from a choice. What else was chosen stands until the server knows it. */
  takeAnswer(answer: PageDocument, event: string) {
    const [head] = callbackOf(answer)?.newbill?.groups ?? [];
    const isWaiting = (field: Field) => eventName(field) !== event && isIncomplete(eventName(field) ?? '');
    const chosen = this.head.filter(isWaiting).map(nameOf);
    if (sources.some((name) => chosen.includes(name))) chosen.push(...Object.keys(hiddenFields));
    if (head) head.fields = head.fields.filter((field) => !chosen.includes(nameOf(field)));
    this.updateBillDatasToDatas(answer);
  }
  /** Takes an answer with products. As long as the server doesn't know a choice, the rest of the form stays. */
  takeLines(answer: PageDocument, position?: number) {
    const [head] = callbackOf(answer)?.newbill?.groups ?? [];
    const isChosen = this.head.some((field) => isIncomplete(eventName(field) ?? ''));
    if (head && isChosen) head.fields = [];
    this.updateBillDatasToDatas(answer, position, isChosen);
  }
  /**
   * Takes an answer. A card may come into view with it: the first has position 2, after the groups of the form. The products
   * may still be those from before a choice.
   */
  override updateBillDatasToDatas(answer: PageDocument, position = 0, isFromBefore = false) {
    if (!callbackOf(answer)?.newbill?.groups) return;
    super.updateBillDatasToDatas(answer);
    if (!isFromBefore) this.subjects = this.subjectsNow;
    this.datasExchange();
    const row = this.details.rows[position - 2];
    if (row) this.shownCard = { position: this.details.position(rowKey(row)) };
  }
  override updateBillDatasUi(layouts?: GroupLayout[]) {
    super.updateBillDatasUi(layouts);
    this.datasExchange();
  }

  // Scanning

  SacnQc() {
    const missing = this.head.find(({ dbname = '', value }) => sources.includes(dbname) && isNothing(value));
    if (missing) ui.toast(phrase(missing.title, t('不可为空')));
    else window.getIntoScanfQCPageCaigou?.(true);
  }
  /** A product was scanned that belongs to nothing here: the server takes it in, and saves the form with it. */
  private saveScanned(scanned: Scanned) {
    forgetCut();
    if (!maySave() || !this.commitBillVeriffields()) return undefined;
    return bringRows(async () => {
      const values = Bill.NetVerGetBillCBParams()
        .set('childSaveEventbox', scanned.productID)
        .set('__billbackevent', SAVE_SCANNED)
        .set('__billid', '')
        .set(LINES, this.getGroupListView());
      const command = ['Bill', 'init', 'SYSBillFieldCallBack', SAVE_SCANNED] as const;
      const asked = postForChanges(window.getvirurl(currentWindow()?.url), values, ...command);
      asked.catch(() => this.untellLines());
      const answer = await asked;
      if (showsNotice(answer)) return undefined;
      this.takeLines(answer);
      return window.refreshPageList?.({ ...scanned, type: '0' });
    });
  }

  // Saving

  private get saving(): InspectionSave {
    return {
      values: () => (this.isComplete() ? this.valuesToSave() : undefined),
      follow: followsScript((script) => this.tuKuApply(script)),
      model: 'Bill',
    };
  }
  private valuesToSave(): BillValues {
    return Bill.NetVerGetBillCBParams().set(LINES, this.listText());
  }
  private isComplete(): boolean {
    if (!maySave()) return false;
    if (this.detailList.length) return this.commitBillVeriffields();
    ui.toast(t('质检明细不能为空'));
    return false;
  }
  save() {
    if (this.next) return this.goOn();
    const { details, saving, subjects } = this;
    const products = () => details.rawCards().map(({ timeStamp }) => timeStamp);
    const seen = products();
    const values = () => {
      const isSeen = subjects === this.subjects && products().every((product) => seen.includes(product));
      if (isSeen) return saving.values();
      // Products that have come only now are looked at first, and so are those of another order.
      askToCheck(t('质检明细'));
      return undefined;
    };
    return saveInspection({ ...saving, values });
  }
  override confirmSp(choice: ApproverChoice) {
    return saveApproved(this.saving, choice);
  }
  /** What becomes of a saved inspection: it is done, or the goods are to be stocked in. */
  tuKuApply(script: string): unknown {
    if (saysSaved(script)) {
      runScript(firstStatement(script));
      return this.leave();
    }
    if (!declaresPage(script)) return runScript(script);
    this.next = script;
    return this.goOn();
  }
  /** Where the next page can't be reached, the button opens that, and doesn't save again. */
  private async goOn() {
    if (await openNextPage(this.next)) this.leave();
  }
  private leave() {
    app.sendMessage('onRefreshMessage');
    expectClose();
    ui.close();
  }
  /** The check of the page itself: it tells all that is wrong in the form, or else on the first card with faults. */
  commitBillVeriffields(): boolean {
    if (this.qvml.body.model !== 'bill') return true;
    const parts = [this.head, ...this.detailList.map(({ details }) => details)];
    const problems = parts.map((fields) =>
      fields
        .filter(({ visible }) => isSet(visible))
        .map((field) => whatIsMissing(field) || whatIsTooLittle(field))
        .filter(Boolean),
    );
    const place = problems.findIndex(({ length }) => length);
    if (place < 0) return true;
    for (const problem of problems[place]!) ui.toast(problem);
    if (place) this.shownCard = { position: place - 1 };
    return false;
  }
}

/** Whether the server only has a word to say, which the user reads then. */
function showsNotice(answer: PageDocument): boolean {
  const script = callbackOf(answer)?.scripttext ?? '';
  const isToast = script.includes('ui.toast(');
  if (isToast) runScript(script);
  return isToast;
}

const SAVE_SCANNED = 'OnScanfChildrenSave';

const saysSaved = (script: string) =>
  readsAsSuccess(script) && ['成功', t('成功')].some((word) => script.includes(word));

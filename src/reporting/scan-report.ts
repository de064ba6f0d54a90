/**
 * Work on a process is reported by scanning codes: of the work order, of the process, of whoever has done it. The
 * server knows what each code stands for, and fills the form.
 */
import { markRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { takeBrought, watchEntries } from '@/document/entered-since';
import { eventName } from '@/document/field-callback';
import { completeChange, completeChanges } from '@/document/form-changes';
import { fieldsOf, lastNamed } from '@/document/form-fields';
import { completeAsSeen, lookAtChoice } from '@/document/seen-choices';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { editorRules } from '@/editor/field-rules';
import { type FieldRule, isNamed } from '@/editor/form-place';
import { createRoot, takeBill } from '@/editor/page-start';
import { postForDocument, scanTask, unasked } from '@/editor/scan-posts';
import { type ScannedCodes, scannedCodes } from '@/editor/scanned-codes';
import { isBusy, onTap, runCommand, tapsHaveEnded } from '@/frame/commands';
import { nothingCame, opensPage, runAndStay } from '@/frame/reply-steps';
import { cancelQuestion, giveConsent } from '@/frame/second-confirmation';
import { isHidden } from '@/fields/field-control';
import { namedKind } from '@/fields/field-kinds';
import { addressValue, withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { CallbackRecord, Field, Group, PageDocument } from '@/shell/page-document';
import { isRefused } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import { listenForMaterials, type MaterialNotice } from './material-notices';
import { fillChoice, keepBatch } from './report-choices';
import { reportKinds } from './report-kinds';
import { arrangeReport, takeReportAnswer, type Values, withoutEntries } from './report-answer';
import { openPage, pageBeside, wageSharePage } from './report-pages';
import { postInTurn, postQuestion, type ReportQuestion } from './report-questions';
import { askForNext, hearOfChoice, hearOfScan, postSeen, type SaveButton, saveForNext, saveReport } from './report-saving'; // prettier-ignore
import { defaultsFirst, heldIn, scanEnvelope, textsFirst } from './report-values';

declare global {
  interface FormHooks {
    // The ways to save work that is scanned. Scripts call them, and may put others in their place.

    /** Saves the report, and goes on with a further one of the same process. */
    save(): Promise<void> | void;
    /** Saves it, and goes on with the next process. */
    gonext(): Promise<void> | void;
    commitApply(button: SaveButton | true): Promise<void> | void;
    /** Has the form show what is reported next. */
    gotoNextProcess(next: string): Promise<void> | void;
  }
}

/** Members of the page that scripts know as page functions. */
export const reportFunctions = ['startscan', 'save', 'gonext', 'commitApply', 'gotoNextProcess'];

const totals = ['topSum_Sum_H', 'topSum_Hg_H', 'topSum_Bf_H', 'topSum_Fg_H'];
/** Changes that the server reckons the working time from. */
const changes: Record<string, string | undefined> = {
  ExecDate: 'OnExecDateChangeMobile',
  ExecDateBegin: 'OnExecDateChangeMobile',
  hgNum: 'ExecNumChangeForWtime',
  fgNum: 'ExecNumChangeForWtime',
  bfNum: 'ExecNumChangeForWtime',
};

const quantities = ['hgNum', 'fgNum', 'bfNum'];

/** What the server reckons from the report, such as its working time. */
const isReckoned = ({ dbname, display, value, children }: Field) =>
  dbname === 'Wtime' || Boolean(children?.length) || (display === 'readonly' && !Number.isNaN(Number(value)));

/** What the user looks at before he saves a report: quantities, however they are written, and choices. */
function lookAtEntry(field: Field): string | undefined {
  // Fields that come anew may only have a default.
  const value = heldIn(field, defaultsFirst) as Field['value'];
  if (quantities.includes(field.dbname ?? '')) return String(Number(value) || '');
  return isReckoned(field) ? undefined : lookAtChoice({ ...field, value });
}

/** The answer holds a link to them. */
function openDetails({ body }: PageDocument): Promise<void> | void {
  const [, address = ''] = (body.callback?.scripttext ?? '').split("url='");
  const [page] = address.split("'></");
  return page ? openPage(pageBeside(page)) : undefined;
}

/** A script that was written for the page above ends that one, not the report. */
const runButStay = ({ body }: PageDocument) => runAndStay(body.callback?.scripttext);

/** A quantity is told when it is left; a field inside another one with each change. */
const events = {
  listcallback: 'listCallback',
  applytypecallback: 'listCallback',
  gongxucallback: 'gongxuCallback',
  gongxujumpcallback: 'gongxujumpCallback',
  setmore: 'setmore',
  datechange: 'sumvUpdate',
  inputtextend: 'sumvUpdate',
} satisfies FieldEvents<ScanReport>;

/** The second switch for more fields is that of other forms. */
const rules: FieldRule[] = markRaw([
  { applies: isNamed('setmore2'), component: 'html-field' },
  ...editorRules,
]);

export class ScanReport extends EditorPage {
  override reflect = reportKinds;
  /** A time may be made of several fields. */
  override kindOf = namedKind;
  override fieldRules = rules;
  override formEvents = events;
  readonly linksFillThemselves = true;
  /** Nothing is scanned yet: the page says what to scan. */
  isShowInfo = true;
  /** The report can be added to the summary. */
  isShowSaveTotal = false;
  /** A report of the next process may follow. */
  isCanNext = true;
  /** The work order whose work is reported; "0" for none. */
  waid = '0';
  /** An answer to a scan has come, on which one further question may follow. */
  isCanGoCallBack = false;
  /** What the script of the last answer has set. */
  arrObj: Values = {};
  detailInfo = { sum: '0', hgnum: '0', fnum: '0', bfnum: '0', url: '' };
  /** How the report was saved last: 1 from the top bar, 2 to go on, 3 to go on with the next process. */
  saveStatus = -1;
  loaderButton = { isLoaderShow: false, url: '' };
  dialogSureParam: NonNullable<PageRoot['dialogSureParam']> = {};
  /** Materials that couldn't be loaded; the user may have to decide. */
  materials: MaterialNotice | undefined = undefined;
  /** Names the message on which the form shows its usual fields again. */
  refreshSetmoreTag = '1';
  private codes!: ScannedCodes;
  /** What the report held when codes were scanned. */
  private readonly scans = new Map<string, ReportQuestion['since']>();
  private lastScan: ReportQuestion['since'];
  /** What the server was told when it asked back. */
  asked: ReportQuestion | undefined;
  /** A script of the server has asked the user something. */
  isAsking = false;
  /** Ends when it is known what has become of a save, and the form shows what follows. */
  ending: Promise<void> | undefined = undefined;

  override get hasScanButton() {
    return !isTerminal();
  }

  override start(document: PageDocument) {
    createRoot(this);
    // Fields tell the page, which asks the server about the whole report.
    Bill.doFieldCallBack = () => {};
    listenForMaterials((materials) => (this.materials = materials));
    this.codes = scannedCodes((code) => this.postCode(code));
    this.pageReady(document);
    if (!isTerminal()) void this.openCamera();
    window.loadScript?.();
    app.addMessageEvent<string>('scanBody', (code) => code && this.takeCode(code));
    app.addMessageEvent('scancallback', () => this.followScan());
    app.addMessageEvent('scanfreportdetailcallback', () => this.refreshSums());
  }
  override pageReady(document: PageDocument) {
    const { bill = {} } = document.body;
    this.qvml = document;
    for (const field of fieldsOf(bill.groups)) {
      if (totals.includes(field.dbname ?? '')) field.defvalue = '0.00000000';
    }
    takeBill(this, bill);
    this.topbar.privateBtnEvent = true;
    this.arrange();
  }
  /** The groups with something to show. One only keeps a distance to the foot, and one goes without its title. */
  get shownGroups(): Group[] {
    return (this.bill.groups ?? [])
      .filter(({ dbname, fields }) => dbname !== 'spaceBottom' && fields?.some((field) => !isHidden(field)))
      .map((group) =>
        (group.caption || group.title) === t('扩展信息') ? { ...group, caption: '', title: '' } : group,
      );
  }
  /** Puts the form in order after an answer. */
  arrange() {
    arrangeReport(this);
  }

  // Scanning

  startscan(): Promise<void> | void {
    return onTap(() => this.openCamera());
  }
  private openCamera(): Promise<void> {
    const order = Number(this.waid) > 0 ? this.waid : '';
    return openPage(pageBeside(`ProcessReportScanfStart_Mobile.ashx?waid=${order}`));
  }
  /**
   * What is scanned after a tap that saves belongs to the report that follows. What is entered after the scan stands,
   * however long the code has to wait.
   */
  private takeCode(code: string, since = watchEntries()): void {
    this.scans.set(code, since);
    void this.codes.send(code, () => this.takeCode(code, since), tapsHaveEnded());
  }
  private async postCode(code: string): Promise<void> {
    const { waid } = this;
    const isKnown = String(waid) !== '0';
    const form = (windowDocument()?.url ?? '').replace(
      'ProcessReportScanfReport_Mobile',
      'ProcessReportScanfStart_Mobile',
    );
    const since = this.scans.get(code)!;
    if (!isKnown) this.waid = addressValue(code.split('0000')[1]) || '0';
    try {
      const url = isKnown ? withParameter(form, `waid=${waid}`) : form;
      const answer = await postForDocument(url, scanEnvelope(code, waid), unasked);
      const { callback } = answer.body;
      if (!callback?.scripttext) return;
      this.isCanGoCallBack = true;
      hearOfScan(callback);
      if ([t('没有'), t('不能')].some((word) => callback.scripttext!.includes(word))) this.waid = '0';
      app.sendMessage('scanResult', callback.scripttext);
      this.takeAnswer(withoutEntries(callback, since()));
      this.lastScan = since;
    } catch (failure) {
      this.waid = waid;
      // The page over the camera leaves the user's sight to the notice.
      app.sendMessage('scanResult', 'ui.close()');
      throw failure;
    }
  }
  private followScan(): void {
    if (!this.isCanGoCallBack) return;
    this.isCanGoCallBack = false;
    const since = this.lastScan;
    const question = { control: 'scanCallback', event: 'CallCtrl', isWritten: true, isScanned: true };
    void this.ask({ ...question, since, before: hearOfScan });
  }

  // What a change means for the rest of the report

  async ask(question: ReportQuestion): Promise<void> {
    if (question.isSave) return isRefused() ? undefined : postSeen(this, () => postQuestion(this, question));
    const ask = () => postInTurn(this, question);
    const change = question.event ?? question.brings;
    if (change) await completeChange(change, ask);
    // The user has been told of a failure by then.
    else await ask().catch((failure) => console.warn(failure));
  }
  /** The page says again what to scan. */
  showHint() {
    this.isShowInfo = true;
    this.isShowSaveTotal = false;
  }
  private takeAnswer(answer: CallbackRecord, choice?: Choice) {
    if (takeBrought(() => takeReportAnswer(this, answer, choice))) window.gotoNextProcess(t('汇报下道工序'));
  }
  loadRefreshData(answer: PageDocument, choice?: Choice) {
    this.takeAnswer(answer.body.callback ?? {}, choice);
  }
  loadRefreshData1(answer: PageDocument) {
    this.loadRefreshData(answer);
  }
  override listCallback(choice: Choice) {
    if (choice.Machine !== undefined) return this.takeMachine(choice);
    const event = eventName(choice) ?? (choice.src && eventName(choice.src));
    if (!event) return undefined;
    const complete = (values: BillValues) => {
      fillChoice(values, choice);
      keepBatch(choice);
    };
    const before = () => hearOfChoice(choice.src ?? choice);
    return this.ask({ event, choice, complete, before, isWritten: true });
  }
  private takeMachine({ ID }: Choice) {
    for (const field of fieldsOf(this.bill.groups))
      if (field.dbname === 'machine') field.value = cellContent(ID).value as Field['value'];
  }
  override gongxuCallback({ value }: Field) {
    let event: string | undefined;
    for (const own of fieldsOf(this.bill.groups)) {
      const inner = own.children?.length ? own.children : [own];
      if (own.dbname === 'CateName') {
        own.value = value;
        event = eventName(own) ?? event;
      }
      for (const one of inner) if (one.dbname?.toLowerCase() === 'cateid') one.value = value;
    }
    return event ? this.ask({ control: 'QuestionExecDate', event, isWritten: true }) : undefined;
  }
  override applyCallback() {}
  override sumvUpdate(field?: Field) {
    const event = changes[field?.dbname ?? ''];
    const options = { loadingAnim: 0 } as const;
    if (event) void this.ask({ control: 'QuestionExecDate', event, isWritten: true, options });
  }
  /** All fields are asked for. The switch for it leaves until an answer shows it again. */
  setmore(status: number) {
    for (const field of fieldsOf(this.bill.groups)) {
      if (field.dbname === 'ismore') field.value = status;
      if (['ismore', 'setmore'].includes(field.dbname ?? '')) field.nshow = field.visible = false;
    }
  }

  // Pages beside the report

  /** The reports that the sums are made of. */
  godetail(): Promise<void> | void {
    const question = { control: 'seeDetail', order: textsFirst, isWritten: true, take: openDetails };
    return onTap(() => this.ask(question));
  }
  /** They have changed. */
  private refreshSums(): Promise<void> {
    const question = { control: 'refreshSum', order: defaultsFirst, options: unasked };
    return this.ask({ ...question, layout: 'last', take: runButStay });
  }
  /** How the wages are shared. */
  gongxujumpCallback(field: Field): Promise<void> | void {
    const fields = fieldsOf(this.bill.groups);
    const last = (name: string) => lastNamed(fields, name)?.value;
    const about = { wfpId: last('wpId'), cateIds: last('CateName'), TaskId: last('taskId') };
    return onTap(() => openPage(wageSharePage({ ...about, wsRole: field.value })));
  }

  // Saving

  override topBarClick(tool?: SaveButton) {
    return this.saveAs(1, () => window.commitApply(tool ?? {}));
  }
  save() {
    return this.saveAs(2, () => window.commitApply({ btnType: '1' }));
  }
  gonext() {
    return this.saveAs(3, () => saveForNext(this));
  }
  /** A question may interrupt the save, which goes on in the same way then. */
  private saveAs(status: number, save: () => Promise<void> | void) {
    if (isBusy()) return undefined;
    this.saveStatus = status;
    return save();
  }
  commitApply(button: SaveButton | true) {
    return saveReport(this, button === true ? {} : button);
  }
  /**
   * What was scanned or changed belongs to the report. Gives whether the server has it, after one more try, and the user
   * has seen what has come of it.
   */
  isComplete(): Promise<boolean> {
    const complete = async () => (await completeChanges()) && (await this.hasCodes()) && !this.isAsking;
    return completeAsSeen(complete, lookAtEntry);
  }
  private async hasCodes(): Promise<boolean> {
    try {
      await this.codes.settle();
      return true;
    } catch {
      ui.toast(`${t('扫描失败')} ${this.codes.missedCodes}`);
      return false;
    }
  }
  gotoNextProcess(next: string): Promise<void> | void {
    return next ? scanTask(() => askForNext(this, next)) : undefined;
  }
  /** The user agrees to what the server has asked about a save, or about a change. */
  override sureDelete() {
    if (window.bottomToolsConfirm) {
      const button = giveConsent() as SaveButton | undefined;
      return button && this.topBarClick(button);
    }
    const { asked } = this;
    const { sysbreakscriptitem_: id } = window;
    if (!asked || !id) return undefined;
    cancelQuestion();
    return this.ask({ ...asked, consent: { id, value: '1' } });
  }
  override cancelDelete() {
    this.dialogSureParam = {};
    super.cancelDelete();
  }
  /** Whether materials are loaded in spite of what speaks against it: then the report is saved once more. */
  dialogLoaderFail2Fun(answer: number | string) {
    const isWanted = String(answer) === '1';
    this.dialogSureParam = isWanted ? { key: 'SavePoint', id: '1' } : {};
    if (!isWanted) return undefined;
    return this.saveStatus === 3 ? window.gonext() : window.save();
  }

  clickLoader(): Promise<void> | void {
    const { url } = this.loaderButton;
    if (!url || isBusy()) return undefined;
    const address = window.getvirurl(window.getButtonUrl?.(url) ?? url);
    const envelope = window.getParams(Bill.NetVerGetBillCBParams());
    return runCommand({ url: address, envelope, button: {} }, [nothingCame, opensPage]);
  }
}

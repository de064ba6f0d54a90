/**
 * Work on a process is reported by scanning codes: of the work order, of the process, of whoever has done it. The
 * server knows what each code stands for, and fills the form.
 */
import { markRaw } from 'vue';
import type { BillValues } from '@/document/bill-values';
import { cellContent } from '@/document/cells';
import { withoutUndoing } from '@/document/entered-since';
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { editorRules } from '@/editor/field-rules';
import { type FieldRule, isNamed } from '@/editor/form-place';
import { createRoot, takeBill } from '@/editor/page-start';
import { postForAnswer, postForDocument, scanTask } from '@/editor/scan-posts';
import { type ScannedCodes, scannedCodes } from '@/editor/scanned-codes';
import { holdTaps, isBusy, type Outcome, type Reply, runCommand } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, runScript, runsScript } from '@/frame/reply-steps';
import { cancelQuestion, giveConsent } from '@/frame/second-confirmation';
import { addressValue, storedHostUrl, withParameter } from '@/shell/addresses';
import { phrase, t } from '@/shell/language';
import { isTerminal, stored } from '@/shell/native';
import type { Field, Group, PageDocument, ToolButton } from '@/shell/page-document';
import { type Consent, consentValue, isQuestion } from '@/shell/questions';
import type { RequestOptions } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import { listenForMaterials, type MaterialNotice, tellsOfMaterials } from './material-notices';
import { fillChoice, keepBatch } from './report-choices';
import { reportKinds } from './report-kinds';
import { arrangeReport, takeReportAnswer } from './report-answer';
import {
  defaultsFirst,
  layoutValues,
  type Listing,
  reportEnvelope,
  reportValues,
  textsFirst,
  withAnswers,
  withChoice,
} from './report-values';

/** The button that saves; it says whether a further report follows. */
interface SaveButton extends ToolButton {
  btnType?: string;
  btn?: string;
}

/** What the server is asked of the whole form. */
interface Question extends Listing {
  /** The command for the server's form. */
  control?: string;
  argument?: string;
  event?: string;
  /** Where the layout of the form goes along: before its values as a rule. */
  layout?: 'first' | 'last' | 'none';
  /** The choice that the question is about. */
  choice?: Choice;
  /** The user agrees to what the server has asked about this question. */
  consent?: Consent;
  options?: RequestOptions;
  /** Adds to what is posted. */
  complete?(values: BillValues): void;
  /** Done when the answer has come, before the report takes it. */
  before?(): void;
  /** Takes the answer in place of the report. */
  take?(answer: PageDocument): unknown;
}

const CALL = 'CallCtrl';
const totals = ['topSum_Sum_H', 'topSum_Hg_H', 'topSum_Bf_H', 'topSum_Fg_H'];
/** Changes that the server reckons the working time from. */
const changes: Record<string, string | undefined> = {
  ExecDate: 'OnExecDateChangeMobile',
  ExecDateBegin: 'OnExecDateChangeMobile',
  hgNum: 'ExecNumChangeForWtime',
  fgNum: 'ExecNumChangeForWtime',
  bfNum: 'ExecNumChangeForWtime',
};

const pageBeside = (page: string) =>
  `${storedHostUrl().replace('sysa', 'SYSN')}/view/produceV2/ProcedureProgres/${page}`;

function questionValues(question: Question): BillValues {
  const { control, argument, event = CALL, layout = 'first', consent, complete, ...listing } = question;
  const frame = layout === 'none' ? [] : [...layoutValues(event)];
  const values = reportValues(listing);
  if (control) values.set('callctrl', control);
  if (argument !== undefined) values.set('callctrldata', argument);
  const all: BillValues = new Map(layout === 'first' ? [...frame, ...values] : [...values, ...frame]);
  if (consent) all.set(...consentValue(consent));
  complete?.(all);
  return all;
}

async function openPage(url: string): Promise<void> {
  const envelope = { model: 'bill', action: 'init', session: stored('session') };
  // The user has been told of a failure by then.
  const answer = await postForDocument(url, envelope).catch(() => undefined);
  if (answer) await ui.CQVMLPageHandle(answer, url);
}

/** The answer holds a link to them. */
function openDetails({ body }: PageDocument): Promise<void> | void {
  const [, address = ''] = (body.callback?.scripttext ?? '').split("url='");
  const [page] = address.split("'></");
  return page ? openPage(pageBeside(page)) : undefined;
}

/** A script that was written for the page above ends that one, not the report. */
const runButStay = ({ body }: PageDocument) =>
  runScript(body.callback?.scripttext?.replace('ui.close()', ''));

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
  override fieldRules = rules;
  override formEvents = events;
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
  /** What the server was told when it asked back. */
  private asked: Question | undefined;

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
    if (!isTerminal()) void this.startscan();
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
  /** A group without a title, and one that only keeps its distance to the foot, which this page has anyway. */
  get shownGroups(): Group[] {
    return (this.bill.groups ?? [])
      .filter((group) => group.dbname !== 'spaceBottom' && group.fields?.length)
      .map((group) =>
        (group.caption || group.title) === t('扩展信息') ? { ...group, caption: '', title: '' } : group,
      );
  }
  /** Puts the form in order after an answer. */
  arrange() {
    arrangeReport(this);
  }

  // Scanning

  startscan(): Promise<void> {
    const order = Number(this.waid) > 0 ? this.waid : '';
    return openPage(pageBeside(`ProcessReportScanfStart_Mobile.ashx?waid=${order}`));
  }
  private takeCode(code: string): void {
    void this.codes.send(code, () => this.takeCode(code));
  }
  private async postCode(code: string): Promise<void> {
    const { waid } = this;
    const isKnown = String(waid) !== '0';
    const form = (windowDocument()?.url ?? '').replace(
      'ProcessReportScanfReport_Mobile',
      'ProcessReportScanfStart_Mobile',
    );
    const before = Bill.NetVerGetBillCBParams();
    const scan = 'sys.global.pagescanfcallback';
    const values = new Map<string, unknown>([
      ['__srcdbname', 'sys_global_pages'],
      ['__currcodetext', code],
      ['__cmdtag', '__sys_global_pagescanfcallback'],
      ['__billuiinfo', before.get('__billuiinfo')],
      ['__uilayout', before.get('__uilayout')],
      ['CodeText', ''],
      ['waid', waid],
      ['scanType', '0'],
      ['__msgid', scan],
      ['company', ''],
      ['invoiceType', ''],
    ]);
    if (!isKnown) this.waid = addressValue(code.split('0000')[1]) || '0';
    try {
      const answer = await postForDocument(
        isKnown ? withParameter(form, `waid=${waid}`) : form,
        reportEnvelope(values, scan),
      );
      const { callback } = answer.body;
      if (!callback?.scripttext) return;
      this.isCanGoCallBack = true;
      if ([t('没有'), t('不能')].some((word) => callback.scripttext!.includes(word))) this.waid = '0';
      app.sendMessage('scanResult', callback.scripttext);
      takeReportAnswer(this, withoutUndoing(callback, before));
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
    void this.ask({ control: 'scanCallback', isWritten: true });
  }

  // What a change means for the rest of the report

  ask(question: Question): Promise<void> {
    // The user has been told of a failure by then.
    return scanTask(() => this.post(question)).catch((failure) => console.warn(failure));
  }
  private async post(question: Question): Promise<void> {
    const { event = CALL, choice, options, before, take } = question;
    const held = Bill.NetVerGetBillCBParams();
    const envelope = reportEnvelope(questionValues(question), 'SYSBillFieldCallBack', event);
    const answer = await postForAnswer(windowDocument()?.url ?? '', envelope, options);
    if (typeof answer !== 'object') {
      this.asked = question;
      return window.listCallbackConfirm?.(choice ?? {}, answer);
    }
    if (take) return void (await take(answer));
    const { callback } = answer.body;
    if (callback) answer.body.callback = withoutUndoing(callback, held);
    before?.();
    if (choice && callback?.scripttext?.includes('ui.toast')) this.showHint();
    this.loadRefreshData(answer, choice);
    window.getShowMaterialUseButton?.();
  }
  /** The page says again what to scan. */
  showHint() {
    this.isShowInfo = true;
    this.isShowSaveTotal = false;
  }
  loadRefreshData(answer: PageDocument, choice?: Choice) {
    takeReportAnswer(this, answer.body.callback ?? {}, choice);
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
    return this.ask({ event, choice, complete, isWritten: true });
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
  godetail(): Promise<void> {
    return this.ask({ control: 'seeDetail', order: textsFirst, isWritten: true, take: openDetails });
  }
  /** They have changed. */
  private refreshSums(): Promise<void> {
    return this.ask({ control: 'refreshSum', order: defaultsFirst, layout: 'last', take: runButStay });
  }
  /** How the wages are shared. */
  override gongxujumpCallback(field: Field): Promise<void> {
    const fields = fieldsOf(this.bill.groups);
    const last = (name: string) => addressValue(fields.filter(({ dbname }) => dbname === name).pop()?.value);
    const query =
      `?wfpId=${last('wpId')}&cateIds=${last('CateName')}&TaskId=${last('taskId')}` +
      `&wsRole=${addressValue(field.value)}`;
    const own = (windowDocument()?.url ?? '').replace('?', '&');
    return openPage(
      own.replace(
        'ProcessReportScanfReport_Mobile.ashx',
        () => `ProcessReportWageShareRole_Mobile.ashx${query}`,
      ),
    );
  }

  // Saving

  override topBarClick(tool?: SaveButton) {
    return this.saveAs(1, () => this.commitApply(tool ?? {}));
  }
  save() {
    return this.saveAs(2, () => this.commitApply({ btnType: '1' }));
  }
  gonext() {
    return this.saveAs(3, () => {
      if (Bill.commitBillVeriffields())
        return this.send({ btn: 'btn' }, t('汇报下道工序'), { order: defaultsFirst });
    });
  }
  /** A question may interrupt the save, which goes on in the same way then. */
  private saveAs(status: number, save: () => Promise<void> | void) {
    if (isBusy()) return undefined;
    this.saveStatus = status;
    return save();
  }
  commitApply(button: SaveButton | true) {
    if (isBusy() || !Bill.commitBillVeriffields()) return undefined;
    const missing = fieldsOf(this.bill.groups).find(
      (field) =>
        ['workassignTitle', 'wpTitle'].includes(field.dbname ?? '') &&
        [field.value, field.text, field.defvalue].every(isEmpty),
    );
    if (missing) return void ui.toast(phrase(missing.title, t('不可为空')));
    // A report that the user had to confirm is saved, and no further one follows.
    const held: SaveButton = button === true ? {} : { ...button, btn: undefined };
    return this.send(held, held.btnType === '1' ? '保存并继续' : '', {}, (values) => {
      const valueOf = (name: string) => values.get(name) ?? '';
      const takes = { CateId: 'CateName', MachineID: 'machineTitle', machine: 'machineTitle' };
      for (const [name, other] of Object.entries(takes))
        if (values.has(name)) values.set(name, valueOf(other));
    });
  }
  private async send(
    button: SaveButton,
    next: string,
    listing: Listing,
    complete?: (values: BillValues) => void,
  ): Promise<void> {
    // What was scanned or changed last belongs to the report.
    const isComplete = await holdTaps(() => this.codes.settle()).then(
      () => true,
      () => false,
    );
    if (!isComplete) return;
    const values = reportValues(listing).set('callctrl', 'wTimeCalc').set('callctrldata', next);
    complete?.(values);
    values.set('__uilayout', Bill.NetVerGetBillCBParams().get('__uilayout'));
    const choice = this.dialogSureParam;
    const envelope = JSON.stringify(reportEnvelope(withAnswers(values), 'SysBillSave'));
    await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
      consentEnds,
      nothingCame,
      // It counts for the whole save, which goes on when the user has answered.
      ({ text }) => void (isQuestion(text) && (this.dialogSureParam = choice)),
      asksInPage,
      (reply) => this.follow(reply),
      tellsOfMaterials,
      runsScript,
    ]);
  }
  /** A saved report ends the page, or a further one follows. */
  private follow({ script, document, command }: Reply): Outcome {
    const saved = t('保存成功');
    if (!script.includes(saved)) return undefined;
    const { btnType, btn } = command.button as SaveButton;
    window.RefreshSum?.(0, 0, 0, 0, '', 8);
    if (btnType || btn) {
      takeReportAnswer(this, document.body?.callback ?? {});
      void this.gotoNextProcess(t(btn ? '汇报下道工序' : '保存并继续'));
      if (btn) ui.toast(saved);
    } else {
      ui.toast(saved);
      ui.close();
    }
    return 'ends';
  }
  gotoNextProcess(next: string): Promise<void> | void {
    if (!next) return undefined;
    return this.ask({
      control: 'gotoNextProcess',
      argument: next,
      order: defaultsFirst,
      layout: 'last',
      complete: withChoice,
    });
  }
  /** The user agrees to what the server has asked about a save, or about a change. */
  override sureDelete() {
    if (window.bottomToolsConfirm) return this.topBarClick(giveConsent() as SaveButton);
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
    return this.saveStatus === 3 ? this.gonext() : this.save();
  }

  clickLoader(): Promise<void> | void {
    const { url } = this.loaderButton;
    if (!url || isBusy()) return undefined;
    const address = window.getvirurl(window.getButtonUrl?.(url) ?? url);
    const envelope = window.getParams(Bill.NetVerGetBillCBParams());
    return runCommand({ url: address, envelope, button: {} }, [
      nothingCame,
      async ({ answer }) => void (await ui.CQVMLPageHandle(answer, address)),
    ]);
  }
  override returnLastPage() {
    currentWindow()?.close();
  }
}

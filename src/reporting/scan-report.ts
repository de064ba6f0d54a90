/**
 * Work on a process is reported by scanning codes: of the work order, of the process, of whoever has done it. The
 * server knows what each code stands for, and fills the form.
 */
import { withoutUndoing } from '@/document/entered-since';
import { eventName } from '@/document/field-callback';
import { fieldsOf } from '@/document/form-fields';
import { isEmpty } from '@/document/values';
import { EditorPage } from '@/editor/editor-page';
import type { Choice } from '@/editor/field-answers';
import type { FieldEvents } from '@/editor/field-events';
import { createRoot, takeBill } from '@/editor/page-start';
import { postForDocument, scanTask } from '@/editor/scan-posts';
import { type ScannedCodes, scannedCodes } from '@/editor/scanned-codes';
import { holdTaps, isBusy, type Outcome, type Reply, runCommand } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, runsScript } from '@/frame/reply-steps';
import { giveConsent } from '@/frame/second-confirmation';
import { addressValue } from '@/shell/addresses';
import { phrase, t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Field, PageDocument, ToolButton } from '@/shell/page-document';
import { currentWindow, windowDocument } from '@/shell/surface';
import { reportKinds } from './report-kinds';
import { openPage, pageBeside, wageSharePage } from './report-pages';
import { arrangeReport, takeReportAnswer } from './report-answer';
import {
  defaultsFirst,
  type Listing,
  reportEnvelope,
  reportValues,
  scanEnvelope,
  textsFirst,
  withAnswers,
  withLayout,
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

/** The answer holds a link to them. */
function openDetails({ body }: PageDocument): Promise<void> | void {
  const [, address = ''] = (body.callback?.scripttext ?? '').split("url='");
  const [page] = address.split("'></");
  return page ? openPage(pageBeside(page)) : undefined;
}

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

export class ScanReport extends EditorPage {
  override reflect = reportKinds;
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
  detailInfo = { sum: '0', hgnum: '0', fnum: '0', bfnum: '0', url: '' };
  /** How the report was saved last: 1 from the top bar, 2 to go on, 3 to go on with the next process. */
  saveStatus = -1;
  loaderButton = { isLoaderShow: false, url: '' };
  dialogSureParam: NonNullable<PageRoot['dialogSureParam']> = {};
  private codes!: ScannedCodes;

  override get hasScanButton() {
    return !isTerminal();
  }

  override start(document: PageDocument) {
    createRoot(this);
    this.codes = scannedCodes((code) => this.postCode(code));
    this.pageReady(document);
    if (!isTerminal()) void this.startscan();
    window.loadScript?.();
    app.addMessageEvent<string>('scanBody', (code) => code && this.takeCode(code));
    app.addMessageEvent('scancallback', () => this.followScan());
    app.addMessageEvent('scanfreportdetailcallback', () =>
      this.ask({ control: 'refreshSum', order: defaultsFirst }),
    );
  }
  override pageReady(document: PageDocument) {
    const { bill = {} } = document.body;
    this.qvml = document;
    for (const field of fieldsOf(bill.groups)) {
      if (totals.includes(field.dbname ?? '')) field.defvalue = '0.00000000';
    }
    takeBill(this, bill);
    this.topbar.privateBtnEvent = true;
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
    if (!isKnown) this.waid = addressValue(code.split('0000')[1]) || '0';
    try {
      const answer = await postForDocument(isKnown ? `${form}?waid=${waid}` : form, scanEnvelope(code, waid));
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

  ask({ control, argument, event = CALL, before, take, ...listing }: Question): Promise<void> {
    const ask = async () => {
      const held = Bill.NetVerGetBillCBParams();
      const values = withLayout(event, reportValues(listing));
      if (control) values.set('callctrl', control);
      if (argument !== undefined) values.set('callctrldata', argument);
      const envelope = reportEnvelope(values, 'SYSBillFieldCallBack', event);
      const answer = await postForDocument(windowDocument()?.url ?? '', envelope);
      if (take) return void (await take(answer));
      const { callback } = answer.body;
      if (callback) answer.body.callback = withoutUndoing(callback, held);
      before?.();
      this.loadRefreshData(answer);
      window.getShowMaterialUseButton?.();
    };
    // The user has been told of a failure by then.
    return scanTask(ask).catch((failure) => console.warn(failure));
  }
  loadRefreshData(answer: PageDocument) {
    takeReportAnswer(this, answer.body.callback ?? {});
  }
  loadRefreshData1(answer: PageDocument) {
    this.loadRefreshData(answer);
  }
  override listCallback(choice: Choice) {
    const event = eventName(choice) ?? (choice.src && eventName(choice.src));
    return event ? this.ask({ event, isWritten: true }) : undefined;
  }
  override gongxuCallback(field: Field) {
    for (const own of fieldsOf(this.bill.groups)) {
      const inner = own.children?.length ? own.children : [own];
      if (own.dbname === 'CateName') own.value = field.value;
      for (const one of inner) if (one.dbname?.toLowerCase() === 'cateid') one.value = field.value;
    }
    const event = eventName(field);
    return event ? this.ask({ control: 'QuestionExecDate', event, isWritten: true }) : undefined;
  }
  override sumvUpdate(field?: Field) {
    const event = changes[field?.dbname ?? ''];
    if (event) void this.ask({ control: 'QuestionExecDate', event, isWritten: true });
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
  /** How the wages are shared. */
  gongxujumpCallback(field: Field): Promise<void> {
    const fields = fieldsOf(this.bill.groups);
    const last = (name: string) => fields.filter(({ dbname }) => dbname === name).pop()?.value;
    const about = { wfpId: last('wpId'), cateIds: last('CateName'), TaskId: last('taskId') };
    return openPage(wageSharePage({ ...about, wsRole: field.value }));
  }

  // Saving

  override topBarClick(tool?: SaveButton) {
    this.saveStatus = 1;
    return this.commitApply(tool ?? {});
  }
  save() {
    this.saveStatus = 2;
    return this.commitApply({ btnType: '1' });
  }
  gonext() {
    this.saveStatus = 3;
    return this.post({ btn: 'btn' }, t('汇报下道工序'), { order: defaultsFirst });
  }
  commitApply(button: SaveButton | true) {
    // A report that the user had to confirm is saved, and no further one follows.
    const held: SaveButton = button === true ? {} : { ...button, btn: undefined };
    const fields = fieldsOf(this.bill.groups);
    const missing = fields.find(
      (field) =>
        ['workassignTitle', 'wpTitle'].includes(field.dbname ?? '') &&
        [field.value, field.text, field.defvalue].every(isEmpty),
    );
    if (missing) return void ui.toast(phrase(missing.title, t('不可为空')));
    return this.post(held, held.btnType === '1' ? '保存并继续' : '');
  }
  private async post(button: SaveButton, next: string, listing?: Listing): Promise<void> {
    if (isBusy() || !Bill.commitBillVeriffields()) return;
    // What was scanned or changed last belongs to the report.
    const isComplete = await holdTaps(() => this.codes.settle()).then(
      () => true,
      () => false,
    );
    if (!isComplete) return;
    const values = reportValues(listing).set('callctrl', 'wTimeCalc').set('callctrldata', next);
    values.set('__uilayout', Bill.NetVerGetBillCBParams().get('__uilayout'));
    const valueOf = (name: string) => values.get(name) ?? '';
    if (values.has('CateId')) values.set('CateId', valueOf('CateName'));
    for (const name of ['MachineID', 'machine'])
      if (values.has(name)) values.set(name, valueOf('machineTitle'));
    const envelope = JSON.stringify(reportEnvelope(withAnswers(values), 'SysBillSave'));
    await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
      consentEnds,
      nothingCame,
      asksInPage,
      (reply) => this.follow(reply),
      runsScript,
    ]);
  }
  /** A saved report ends the page, or a further one follows. */
  private follow({ script, document, command }: Reply): Outcome {
    if (!script.includes(t('保存成功'))) return undefined;
    const { btnType, btn } = command.button as SaveButton;
    window.RefreshSum?.(0, 0, 0, 0, '', 8);
    ui.toast(t('保存成功'));
    if (!btnType && !btn) ui.close();
    else {
      const { callback = {} } = document.body ?? {};
      takeReportAnswer(this, { ...callback, scripttext: script.replace(/ui\.toast\([^)]*\)/, '') });
      void this.gotoNextProcess(t(btn ? '汇报下道工序' : '保存并继续'));
    }
    return 'ends';
  }
  gotoNextProcess(next: string): Promise<void> {
    return this.ask({ control: 'gotoNextProcess', argument: next, order: defaultsFirst });
  }
  override sureDelete() {
    const button = giveConsent() as SaveButton | undefined;
    return button ? this.topBarClick(button) : undefined;
  }
  override cancelDelete() {}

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

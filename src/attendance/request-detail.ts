/** The page on which an application or an appeal is read, decided about and deleted. */
import { fieldNamed, fieldsOf } from '@/document/form-fields';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import type { Dialog } from '@/frame/message-dialog';
import { plainRequest } from '@/frame/plain-envelope';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import type { ApprovalStep } from '@/frame/StepBar.vue';
import type { Tool } from '@/frame/tools';
import type { TopBarRecord } from '@/frame/top-bar';
import { Loading } from '@/own-pages/loading';
import { readService, refuseAnswer } from '@/own-pages/service';
import { applicationRoot, serverOrigin } from '@/shell/addresses';
import { pageLanguage, t } from '@/shell/language';
import { latest } from '@/shell/latest';
import { holdToEnd } from '@/shell/leaving';
import type { Field, FieldOption, PageDocument, ToolButton } from '@/shell/page-document';
import { expectClose, renewOn } from '@/shell/refresh';
import { saysDone, tellsFailure } from '@/shell/requests';
import { takeLanguage } from '@/shell/start';
import { currentWindow } from '@/shell/surface';
import { keepsPlace } from '@/shell/tidy-document';
import { appealDecision, applicationDecisions } from './decisions';
import { takeFields, textOf } from './request-fields';
import { besidePage, pageRequest } from './requests';
import { stampPicture } from '@/office/approval-stamps';

/** A tool as the server describes it. */
interface RequestTool extends Tool {
  uitype?: string;
}

/**
 * Name and title must both fit. The titles are given in Chinese and compared in the user's
 * language, as the server sends them.
 */
const isTool = ({ dbname, title }: ToolButton, name: string, ...titles: string[]) =>
  dbname === name && titles.some((word) => t(word) === title);

/** What the server wants to know of the tool that was tapped. */
const toolText = ({ uitype = '', dbname, title = '', ico }: RequestTool) =>
  JSON.stringify({
    TagName: uitype.toUpperCase(),
    ID: dbname,
    Name: '',
    InnerText: title,
    Value: '',
    Ico: ico || undefined,
  });

/** The page that a tool leads to. The decision about an application is written on a page of its own. */
function toolAddress(url: string, tool: RequestTool): string {
  // A tool without an address of its own leads to the address of this page.
  const address = (tool.url ? besidePage(url, tool.url) : url).replace('view=details', '');
  if (!isTool(tool, 'bill.approve', '审批')) return address;
  const [page, query = ''] = address.split('?');
  const command = ['__sys_msgid=sdk_sys_ApproveCallBack', '__cmdtag=__cmd_approve'];
  // Empty parts are left out: "ord=5&view=details" has become "ord=5&" above, and only "ord=5" is
  // put behind the command.
  return `${page}?${[...command, ...query.split('&').filter(Boolean)].join('&')}`;
}

export class RequestDetail {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], privateBtnEvent: true };
  topbarTitle = '详情';
  /** Stands in the place of the request, such as the refusal to show it. */
  tipsHtml = '';
  /** The document that is shown; nothing before the first one has come. */
  responseData: PageDocument | undefined = undefined;
  loading = new Loading();
  /**
   * Not set in this class; until it is there, deleteInfo asks nothing.
   */
  dialog?: Dialog;

  // The head
  applyTitle = '';
  createDate = '';
  Photos = '';
  /** 0 for no stamp. */
  wState = 0;
  languageType = 'cn';

  // An application
  applyUserTitle = '';
  applyUser = '';
  applyType = '';
  startDate = '';
  endDate = '';
  whenlong = '';
  remarksTitle = '备注';
  wFiles = '';

  // An appeal
  infoTitle = '';
  info = '';
  ShouldTimeTitle = '';
  ShouldTime = '';
  ContentTitle = '';
  Content = '';

  approvalRecordTitle = '';
  recodeList: ApprovalStep[] = [];

  // The sheet on which an appeal is settled
  isShowDialog = false;
  appealDialogTitle = '';
  titleResult = '';
  titleMark = '';
  options: FieldOption[] = [];
  /**
   * An empty text means that nothing has been picked, and saveAppeal then refuses to save.
   */
  appealPicked: FieldOption['v'] = '';
  /** Its other name. */
  get appealStatusVal(): FieldOption['v'] {
    return this.appealPicked;
  }
  appealMessage = '';
  appealLinkurl = '';
  /**
   * The sheet as it came. It is kept because saving sends back all its fields, not only the two
   * that can be entered.
   */
  responseAppealData: PageDocument | undefined = undefined;

  /**
   * One for the whole page, because loads can overlap: the first one, those on onRefreshMessage,
   * and the one after an appeal is saved.
   */
  private readonly ask = latest();

  /**
   * Read anew each time from the current window, and empty where there is none.
   */
  private get url(): string {
    return currentWindow()?.url ?? '';
  }

  /**
   * Returns before anything has been loaded; the load runs on by itself.
   */
  onPageLoad(): void {
    window.__currwin = currentWindow();
    if (pageLanguage() === 'en') this.languageType = 'en';
    renewOn('onRefreshMessage', () => this.load());
    void this.load();
  }

  load(): Promise<void> {
    return this.loading.run(() => {
      const answer = readService<PageDocument>(this.url, pageRequest(), { unguarded: true });
      return this.ask(answer, (document) => this.updateUi(document));
    });
  }

  // What is shown

  updateUi(document: PageDocument): void {
    const { bill } = document.body ?? {};
    const [group, records] = bill?.groups ?? [];
    // Stands before all changes, so an answer without a bill or a group leaves the page as it was.
    if (!bill || !group) refuseAnswer(document);
    const view = currentWindow();
    document.url = this.url;
    if (view) view.qvml = document;
    // Must come before the titles are compared below, since isTitled translates its words into the
    // language in force.
    if (document.language) takeLanguage(document.language);
    this.responseData = document;

    const title = bill.ui?.title ?? '';
    const tools = this.dealTools(bill.cmdbuttons ?? []);
    // isTitled reads topbarTitle, so it has to be set before the decisions are chosen.
    this.topbarTitle = window.document.title = title;
    // The bar completes tools that say nothing of what they do, and would change their addresses.
    this.topbar = {
      topbarTitle: title,
      tools: tools.map((tool) => ({ ...tool, action: tool.action || '_page' })),
      privateBtnEvent: true,
    };
    // A document with a single group holds a notice in its first field instead of a request; with
    // two groups the notice is cleared.
    this.tipsHtml = records ? '' : (group.fields[0]?.formathtml ?? '');
    if (!records) return;
    takeFields(this, group.fields);
    // applicationDecisions takes the first field for the list, so the graph has to go. This
    // changes the document kept in responseData as well, so a later deletion doesn't send the
    // graph back.
    records.fields = records.fields.filter(({ dbname }) => dbname !== 'approveGraph');
    this.approvalRecordTitle = records.title ?? '';
    // Both kinds fill the same list: an appeal gives exactly one entry, an application one for
    // each row. Under another title the list stays as it is.
    if (this.isTitled('申诉详情')) this.recodeList = appealDecision(records);
    else if (this.isTitled('申请详情')) this.recodeList = applicationDecisions(records);
  }

  private isTitled(word: string): boolean {
    return this.topbarTitle.includes(t(word));
  }
  get isApplication(): boolean {
    // In Chinese the longer word contains the shorter one, but their translations need not, so
    // both are tried, and a fixed English title besides.
    return this.isTitled('申请') || this.isTitled('申请详情') || this.topbarTitle === 'Requisition Details';
  }
  get isAppeal(): boolean {
    return this.isTitled('申诉') || this.isTitled('申诉详情') || this.topbarTitle === 'Complaint Details';
  }

  /** The server, as the addresses of what is attached begin. */
  getHtmlHost(): string {
    return `${serverOrigin()}/`;
  }
  loadChineseWord(word: string): string {
    return window.loadChineseWord(word);
  }
  /**
   * A path of fewer than two characters counts as no picture. One that contains "http" is taken as
   * it is; any other loses its leading slashes and is put behind the root of the application.
   */
  imgAvatar(path: string): string {
    if (path.length < 2) return 'img/icon_default_avatar.png';
    return path.includes('http') ? path : applicationRoot() + path.replace(/^\/+/, '');
  }
  imgReflect(stamp: number): string {
    return stampPicture(stamp, this.languageType);
  }

  // Tools

  dealTools(tools: RequestTool[]): RequestTool[] {
    // Only an explicit false hides a tool; one that says nothing about it is shown.
    return tools.filter((tool) => tool.visible !== false && !keepsPlace(tool));
  }

  topBarClick(tool?: RequestTool): Promise<void> | void {
    return tool && this.appealDialog(tool);
  }

  /** Asks the server what a tool leads to. */
  appealDialog(tool: RequestTool): Promise<void> {
    // Kept for openAppeal, too: the sheet is saved to the address from which it came.
    const url = toolAddress(this.url, tool);
    // Needs a document as the answer; if the server sent bare text instead, the sheet isn't opened
    // and the steps behind this one get their turn.
    const settles: ReplyStep = ({ answer }) => {
      if (!isTool(tool, 'dispose', '处理', '修改') || typeof answer !== 'object') return undefined;
      this.openAppeal(answer, url);
      return 'ends';
    };
    // What the server answered isn't looked at here. The tap only leads to the question, and the
    // deletion itself is posted by sure.
    const deletes: ReplyStep = () => {
      if (!isTool(tool, 'bill.dodelete', '删除')) return undefined;
      this.deleteInfo();
      return 'ends';
    };
    // The order counts: opensPage stands last, so that it doesn't open the answer of a tool that
    // settles or deletes as a page.
    return this.run(url, JSON.stringify(pageRequest(toolText(tool))), [settles, deletes, opensPage]);
  }

  /** Posts a command; the steps look at an answer that is there, and no question. */
  private async run(url: string, envelope: string, steps: ReplyStep[]): Promise<void> {
    // A command that comes while another one is under way is dropped, not queued, and the caller
    // isn't told.
    if (isBusy()) return;
    await runCommand({ url, envelope, button: {}, options: { unguarded: true } }, [nothingCame, ...steps]);
  }

  // An appeal is settled

  private openAppeal(answer: PageDocument, url: string): void {
    const { ui: { title = '' } = {}, groups: [group] = [] } = answer.body?.bill ?? {};
    // Leaves before anything is stored, so an answer without a group doesn't disturb an earlier
    // sheet.
    if (!group) return ui.toast(t('访问不太顺畅，请稍后再试'));
    const status = fieldNamed(group.fields, 'TreatmentStatus');
    const remark = fieldNamed(group.fields, 'Remark');
    this.appealLinkurl = url;
    this.responseAppealData = answer;
    this.appealDialogTitle = title;
    this.options = status?.source?.options ?? [];
    this.titleResult = status?.title ?? '';
    this.titleMark = remark?.title ?? '';
    // A remark from the server wins; if it is empty, what was typed before stays.
    this.appealMessage = textOf(remark) || this.appealMessage;
    return this.openDialog();
  }
  openDialog(): void {
    this.isShowDialog = true;
  }
  closeDialog(): void {
    this.isShowDialog = false;
  }
  radiochange(status: FieldOption['v']): void {
    this.appealPicked = status;
  }

  async saveAppeal(): Promise<void> {
    // Asked here although run asks again: run would drop the command in silence after the sheet
    // had already been closed.
    if (isBusy()) return undefined;
    // Compared with the empty text and not merely tested for truth, so a status of 0 counts as
    // picked.
    if (this.appealPicked === '') return window.alert(t('请选择处理状态'));
    const entered: Record<string, Field['value']> = {
      TreatmentStatus: this.appealPicked,
      Remark: this.appealMessage,
    };
    const envelope = this.commandOn(this.responseAppealData, 'SysBillSave', entered);
    this.closeDialog();
    return this.run(this.appealLinkurl, envelope, [
      ({ script }) => {
        // A script with a toast has something to tell the user: it is run, and neither the message
        // nor the load follows. Any other answer counts as saved.
        if (script.includes('ui.toast(')) return runScript(script);
        app.sendMessage('onRefreshMessage');
        return void this.load();
      },
    ]);
  }

  /** All fields of a document as they came, but for those that were entered. */
  private commandOn(
    document: PageDocument | undefined,
    cmdkey: string,
    entered: Record<string, Field['value']> = {},
  ): string {
    const { model, action, bill } = document?.body ?? {};
    // Entered values take precedence by name, even empty ones. With 2 as status and "请补卡" as
    // remark, a sheet that also holds ord "5" sends 2, "请补卡" and "5". A field without a name gets
    // an empty id.
    const datas = fieldsOf(bill?.groups).map(({ dbname: id = '', value }) => ({
      id,
      val: entered[id] ?? (value || ''),
    }));
    return JSON.stringify(plainRequest(datas, model, action, cmdkey));
  }

  // The request is deleted

  deleteInfo(): void {
    this.dialog?.creatDialog(questionDialog(t('您确定要删除当前信息吗？')));
  }
  /**
   * The deletion hasn't been posted while the question stands, so there is nothing to undo.
   */
  cancel(): void {}

  sure(): Promise<void> {
    // Sends the shown document back under the command for deletion, with nothing entered.
    const done = this.run(this.url, this.commandOn(this.responseData, 'SysBillDelete'), [
      ({ script, text }) => {
        // A text that doesn't say "done", such as "删除失败", keeps the page open; "ok" or no text
        // goes on to the script.
        if (text && !saysDone(text)) return undefined;
        // A script that tells of a failure is run so that the user sees why, and the page stays.
        if (tellsFailure(script)) return runScript(script);
        // This page listens for onRefreshMessage itself, so its closing is announced before the
        // message goes out.
        expectClose();
        app.sendMessage('onRefreshMessage');
        currentWindow()?.close();
      },
    ]);
    // The page counts as on its way until the answer has been dealt with, beginning before sure
    // returns.
    return holdToEnd(done);
  }
}

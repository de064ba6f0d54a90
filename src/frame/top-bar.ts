/** The bar at the top of a page: back, the title, and the server's commands for the page as tools. */
import { type CardKind, fillFormFromCard, GetDataByCard } from '@/shell/business-card-scan';
import { leavePage } from '@/shell/leaving';
import type { ToolButton } from '@/shell/page-document';
import { readQuestion } from '@/shell/questions';
import { currentWindow, windowDocument } from '@/shell/surface';
import { keepsPlace } from '@/shell/tidy-document';
import { ignoresSaves, runCommand, whenComplete } from './commands';
import type { Dialog, DialogOptions } from './message-dialog';
import { questionDialog } from './second-confirmation';
import type { SecondaryRecord } from './secondary-dialog';
import { awaitLink, type Extras, isAccepted, saveMarks, savesDetail, toolCommand } from './tool-command';
import { toolReplySteps } from './tool-replies';
import { tapTool } from './tool-taps';
import { completeTools, type Tool } from './tools';

/** What the page says about its bar. */
export interface TopBarRecord {
  topbarTitle?: string;
  tools?: Tool[];
  /** Tools that only the page runs, for buttons of its own. */
  hiddenTools?: Tool[];
  /** The page handles taps on the tools itself. */
  privateBtnEvent?: boolean;
  /** The page handles the back control itself. */
  needConfirm?: boolean;
}

type TopBarEvent = 'btnclick' | 'back' | 'panelcallback';

declare global {
  interface PageRoot {
    /** What agreeing to a question of the server is called. */
    readonly consentText?: string;
  }
}

export class TopBar {
  /** The menu of the tools is open, and the bar lies above the page. */
  showTools = false;
  /** The tool whose command waits for the user's answer, and what belongs to that command. */
  selectData?: Tool;
  private selectExtras?: Extras;
  /** The sheet or panel in the secondary dialog; its fields go with the next command. */
  secondaryDatas?: SecondaryRecord;
  /** What the last command carried beside the values of the page. */
  private extras: Extras = {};
  dialog?: Dialog;
  secondary?: { creatDialog(record: SecondaryRecord): void };

  constructor(
    private readonly props: { topbar?: TopBarRecord },
    readonly emit: (event: TopBarEvent, ...args: unknown[]) => void,
  ) {}

  get tools(): Tool[] {
    return this.props.topbar?.tools ?? [];
  }
  get isPrivate(): boolean {
    return Boolean(this.props.topbar?.privateBtnEvent);
  }
  /** The tool that stands in the bar, where there is only one. */
  get singleTool(): Tool | undefined {
    const [tool, other] = this.presentTools;
    return other ? undefined : tool;
  }
  get presentTools(): Tool[] {
    return this.tools.filter((tool) => !keepsPlace(tool));
  }
  /** The tools as the menu shows them. */
  get shownTools(): Tool[] {
    return this.presentTools.filter(({ visible }) => visible !== false);
  }

  prepareTools(): void {
    const { hiddenTools = [] } = this.props.topbar ?? {};
    if (windowDocument()?.header?.version === 'net') completeTools([...this.tools, ...hiddenTools]);
  }

  openTools(isOpen = !this.showTools): void {
    this.showTools = isOpen;
  }

  back(): void {
    if (window.bxBackData) window.bxBackData();
    else if (this.props.topbar?.needConfirm) this.emit('back');
    else if (currentWindow()) void leavePage();
    else history.back();
  }

  /** A tap on a tool. */
  btnClick(tool: Tool): Promise<void> {
    this.openTools(false);
    return tapTool(this, tool);
  }

  askBefore(tool: Tool, question: DialogOptions): void {
    this.selectData = tool;
    this.selectExtras = this.takeExtras();
    this.dialog?.creatDialog(question);
  }

  GetDataByCard(callback: (text: string) => void, kind: CardKind): void {
    GetDataByCard(callback, kind);
  }

  /** Scans a business card and opens the form that the tool at a place leads to, to fill it. */
  __sys_doscan(position: number, kind: CardKind): void {
    this.GetDataByCard((text) => {
      const tool = this.tools[position];
      void fillFormFromCard(text, kind, async () => tool && this.btnClick(tool));
    }, kind);
  }

  /** What belongs to the one command that is tapped now, whatever becomes of it. */
  private takeExtras(): Extras {
    const extras = {
      sheet: this.secondaryDatas,
      next: window.doSaveNext,
      marks: saveMarks(),
      choice: window.newApp?.dialogSureParam,
      isUnchecked: window.newApp?.isBxBaseClick,
    };
    this.secondaryDatas = window.doSaveNext = undefined;
    return extras;
  }

  /** Posts the tool's command. Ends when its answer has been dealt with. */
  async toolsClick(tool: Tool, asked?: Extras): Promise<void> {
    if (window.selectOk) return window.selectOk();
    const extras = asked ?? this.takeExtras();
    if (ignoresSaves()) return undefined;
    return whenComplete(() => {
      // What was on its way may be just what the form would have lacked.
      if (savesDetail(tool) || !isAccepted(tool, extras)) return undefined;
      awaitLink(tool);
      this.extras = extras;
      return runCommand(toolCommand(tool, extras), toolReplySteps(this));
    });
  }

  /** Asks the question of an answer; `sign` takes the place of the one that comes with it. */
  sysbreakscriptConfirmDialog(answer: string, tool: Tool, sign?: string): void {
    const question = readQuestion(answer);
    this.selectData = tool;
    this.selectExtras = { ...this.extras, sign: sign ?? question.sign };
    this.dialog?.creatDialog(questionDialog(question.text, window.newApp?.consentText ?? '确定'));
  }

  /**
   * The user agrees: to the question of an answer, or to that before a command. The form is checked and read
   * anew, since it may have changed meanwhile.
   */
  sure(): Promise<void> | undefined {
    const { selectData, selectExtras } = this;
    this.cancel();
    return selectData && this.toolsClick(selectData, selectExtras);
  }

  cancel(): void {
    this.selectData = this.selectExtras = this.secondaryDatas = undefined;
  }

  /** Shows a sheet or panel that asks for a few fields. */
  askForFields(record: SecondaryRecord): void {
    this.secondaryDatas = record;
    this.secondary?.creatDialog(record);
  }

  /** The user agrees, and has filled in the fields. */
  secondaryConfirm(button?: ToolButton): Promise<void> | undefined {
    return button && this.toolsClick(button);
  }
}

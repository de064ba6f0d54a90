/**
 * The page on which the phases of a project's workflow are filled in. The field that opens it takes the workflow once
 * they have been saved.
 */
import { type FieldKinds, formKinds, kindsOf } from '@/fields/field-kinds';
import type { Dialog } from '@/frame/message-dialog';
import type { TopBarRecord } from '@/frame/top-bar';
import { Loading } from '@/own-pages/loading';
import { postToService, readService, refuseAnswer } from '@/own-pages/service';
import { addressValue, applicationRoot } from '@/shell/addresses';
import { takeBackKey } from '@/shell/back-key';
import { parseJson } from '@/shell/json';
import { t } from '@/shell/language';
import { holdToEnd, leavePage } from '@/shell/leaving';
import { stored } from '@/shell/native';
import { maySave } from '@/shell/save-check';
import { currentWindow, type PageWindow } from '@/shell/surface';
import { openPhase, type Phase, savedPhases } from './phases';

export const phaseKinds: FieldKinds = {
  ...formKinds,
  ...kindsOf({
    'num-box': ['numeric'],
    'change-num': ['changenum'],
    'tree-box': ['treebox', 'linkagebox'],
    'int-box': ['int'],
    'link-box': ['source'],
  }),
  intbox: undefined,
  uploadbox: undefined,
};

interface Workflow {
  ProcId?: string | number;
  /** The message that the field waits for. */
  eventName?: string;
}

/** The phases, or what has become of them. */
interface PhaseAnswer {
  body?: { json?: unknown };
}

const EXIT = 0;

export class PhaseEditor {
  topbar: TopBarRecord = { topbarTitle: '', tools: [], needConfirm: true };
  phaseObj: Workflow = {};
  eventName = '';
  groups: Phase[] = [];
  loading = new Loading();
  /** What is saved takes the place of all that the server has: nothing is, before the phases are there. */
  isReady = false;
  isSaving = false;
  dialog?: Dialog;
  /** What the dialog asks. */
  dialogType = EXIT;

  onPageLoad(): void {
    this.topbar.topbarTitle = t('阶段工作');
    document.title = t('项目阶段执行');
    takeBackKey({ isOpen: () => true, leave: () => this.backConfirm() });
    window.loadScript?.();
    void this.loading.run(() => this.getPageData());
  }

  private service(message: string): string {
    const page = `${applicationRoot()}sysn/uview/sales/Pages/Chance/ProcNodesBakHandle.ashx`;
    return `${page}?__msgid=${message}&ProcId=${addressValue(this.phaseObj.ProcId)}`;
  }

  async getPageData(): Promise<void> {
    const { phaseObj } = currentWindow() as PageWindow & { phaseObj?: string };
    this.phaseObj = parseJson<Workflow>(phaseObj) ?? {};
    this.eventName = this.phaseObj.eventName ?? '';
    const answer = await readService<PhaseAnswer>(this.service('LoadProcNodesData'), window.getParams());
    const phases = answer.body?.json;
    if (!Array.isArray(phases)) return refuseAnswer(answer);
    this.groups = phases.map(openPhase);
    this.isReady = true;
  }

  /** Shows or hides what is below a phase. */
  isExpand(place: number, isExpanded: boolean): void {
    const phase = this.groups[place];
    if (phase?.isChildList) phase.isExpand = !isExpanded;
  }

  // Saving

  async cfmBtnEvent(): Promise<void> {
    if (this.isSaving || !this.isReady || !maySave()) return;
    this.isSaving = true;
    // The user has been told of a failure by then, and what was entered stands.
    const saving = this.save().catch(() => false);
    holdToEnd(saving);
    this.isSaving = await saving;
  }

  /** Gives whether the server has taken the phases. */
  private async save(): Promise<boolean> {
    const datas = [{ val: JSON.stringify(savedPhases(this.groups)) }];
    const envelope = { datas, session: stored('session') };
    const answer = await postToService<PhaseAnswer>(this.service('SaveProcNodesData'), envelope);
    const result = answer.body?.json;
    if (typeof result !== 'string' || !result) return refuseAnswer(answer);
    if (result.toLowerCase() !== 'ok') {
      ui.toast(result);
      return false;
    }
    app.sendMessage(this.eventName);
    ui.close();
    return true;
  }

  // Leaving

  backConfirm(): void {
    this.dialogType = EXIT;
    this.dialog?.creatDialog({
      title: '确定要退出阶段工作编辑吗？',
      cancelButton: true,
      cancelButtontxt: '取消',
      sureButtontxt: '确定',
    });
  }

  sure(): void {
    if (this.dialogType === EXIT) void leavePage();
  }
}

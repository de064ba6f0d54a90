/**
 * Forms that take their commands themselves: loans, applications for expenses, the handling of repairs. All of a form's
 * values go to the address of what was tapped; the answer may ask for an approver, who goes to the same address.
 */
import { SmallForm } from '@/editor/small-form';
import { kindsOf } from '@/fields/field-kinds';
import type { ApproverChoice } from '@/frame/approver-layer';
import { opensPanel, panelChoice } from '@/frame/approver-panel';
import { mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { closesTelling, nothingCame, opensPage, runsScript, tells } from '@/frame/reply-steps';
import type { PageDocument, ToolButton } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { olderKind, problemIn } from './required-fields';

export const financeKinds = kindsOf({
  'input-text': ['text', 'textbox', 'htmlfield', 'editor', 'nullspace'],
  'num-box': ['numberbox'],
  'money-box': ['money', 'moneybox'],
  'int-box': ['intbox'],
  'input-textarea': ['textarea'],
  'bill-field-editor': ['webbox', 'editorbox'],
  'select-box': ['selectbox', 'select'],
  'select-multi-box': ['checkbox', 'checkboxs', 'selectcheckbox'],
  'radio-group': ['radioboxs', 'radio'],
  'link-box': ['source', 'linkbox'],
  'date-box': ['date', 'datetime', 'datebox'],
});

const tellsOfScript: ReplyStep = ({ script }) => {
  if (script) app.sendMessage('onRefreshMessage');
};

export function refreshLists(): void {
  app.sendMessage('onRefreshMessage');
  app.RefreshPage();
}

/** The page closes, and the lists that are open refresh. */
export const closesForLists = closesTelling(refreshLists);

export class FinanceForm extends SmallForm {
  override reflect = financeKinds;
  override kindOf = olderKind;
  /** What was tapped last. */
  commitData: ToolButton = {};

  override pageReady(document: PageDocument) {
    super.pageReady(document);
    this.topbar.privateBtnEvent = true;
  }

  /** What keeps the form from being saved, in words. */
  protected get problem(): string | undefined {
    return problemIn(this.bill.groups ?? []);
  }
  commitBillVeriffields(): boolean {
    const problem = this.qvml.body.model === 'bill' ? this.problem : undefined;
    if (problem) ui.toast(problem);
    return !problem;
  }

  /** What the end of a save leads to, and that of a choice of approvers. */
  protected get saveEnds(): ReplyStep[] {
    return [closesForLists];
  }
  protected get approvalEnds(): ReplyStep[] {
    return this.saveEnds;
  }

  override async topBarClick(tool?: ToolButton) {
    if (!tool || !(await mayPost()) || !maySave(this)) return;
    this.commitData = tool;
    await this.commitForm();
  }
  /** Goes on with the command, for which the form is complete. */
  protected commitForm(): Promise<void> {
    return this.sureSave();
  }
  sureSave(): Promise<void> {
    return this.postForm([], this.saveEnds, this.commitData.cmdkey);
  }
  override async confirmClick(choice: ApproverChoice) {
    if (await mayPost()) await this.postForm(panelChoice(this, choice), this.approvalEnds);
  }

  protected postForm(more: [string, unknown][], ends: ReplyStep[], cmdkey = ''): Promise<void> {
    const { model, action } = this.qvml.body;
    const values = new Map([...Bill.NetVerGetBillCBParams(), ...more]);
    const envelope = window.getParams(values, model, action, app.actionReflect[cmdkey]);
    const command = { url: window.getvirurl(this.commitData.url), envelope, button: this.commitData };
    return runCommand(command, [
      nothingCame,
      tellsOfScript,
      runsScript,
      ...ends,
      tells,
      opensPanel(this),
      opensPage,
    ]);
  }
}

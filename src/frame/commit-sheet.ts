/**
 * The sheet that the server lays over a bill after a save: what it still has to know before the bill is settled.
 * Its buttons post the bill again, with the values of the sheet.
 */
import type { BillValues } from '@/document/bill-values';
import type { CommitLayer } from '@/document/commit-layer';
import { checkFields } from '@/document/field-checks';
import { eventName } from '@/document/field-callback';
import { callbackOf, CELL_UPDATE, type Question, tellServer } from '@/document/questions';
import { clone } from '@/shell/clone';
import { doesWithoutCodes, lacksCodes } from '@/shell/leaving';
import type { CallbackRecord, Field, ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { ApproverChoice } from './approver-layer';
import { addApprovers, type ApproverRecord, approversOf, saveButtonOf } from './approvers';
import { discountValues } from './bottom-bar';
import { holdTaps, isBusy, type ReplyStep, runCommand, whenComplete } from './commands';
import { isConsistent } from './consistency';
import { asksInPage, consentEnds, nothingCame, runScript, runsScript } from './reply-steps';
import { SheetPlans } from './sheet-plans';
import { cancelQuestion, consentValues, dropConsent, endConsent, giveConsent } from './second-confirmation';

interface SheetButton extends ToolButton {
  /** "saveprint" saves the bill and prints it. */
  tag?: string;
}

export class CommitSheet {
  /** The choice of approvers that a save has asked for, and all fields that came with it. */
  layerData: ApproverRecord = {};
  newApproversDatas: Field[] = [];
  showSpLayer = false;
  /** What the fields are drawn in. */
  element?: Element;

  constructor(private readonly props: { datas?: CommitLayer }) {}

  get fields(): Field[] {
    return this.props.datas?.body.fields ?? [];
  }

  closeLayer(): void {
    this.showSpLayer = false;
    if (this.props.datas) this.props.datas.show = false;
  }

  commitVerify(): boolean {
    return checkFields(({ element, level }) => level === 1 && Boolean(this.element?.contains(element)));
  }

  /** A tap on a button of the sheet. */
  async btmToolsBtnEvent(button: SheetButton): Promise<void> {
    if (isBusy()) return undefined;
    if (lacksCodes('post') && !(await holdTaps(() => doesWithoutCodes('post')))) return endConsent();
    return whenComplete(() => {
      if (!this.commitVerify()) return endConsent();
      const values = this.values();
      for (const [name, value] of consentValues()) values.set(name, value);
      if (button.tag === 'saveprint') values.set('__cmdtag', 'saveprint');
      return runCommand({ ...commandOf(button, values), mayGo: isConsistent }, this.replySteps());
    }, dropConsent);
  }

  private replySteps(): ReplyStep[] {
    return [
      consentEnds,
      nothingCame,
      asksInPage,
      ends,
      ({ layers: [layer] }) => {
        if (!layer || !this.props.datas?.show) return;
        const { record, fields } = approversOf(layer);
        Object.assign(this, { layerData: record, newApproversDatas: fields, showSpLayer: true });
      },
    ];
  }

  /** The user agrees to the question of an answer: the button is handled again. */
  sureDelete(): Promise<void> | undefined {
    const button = giveConsent() as SheetButton | undefined;
    return button && this.btmToolsBtnEvent(button);
  }

  cancelDelete(): void {
    cancelQuestion();
  }

  /** Posts the bill again with the approvers that were chosen. */
  confirmSp(choice: ApproverChoice): Promise<void> {
    this.showSpLayer = false;
    const values = addApprovers(this.values(), choice, this.newApproversDatas);
    return runCommand(commandOf(saveButtonOf(choice) ?? {}, values), [ends]);
  }

  /** The values of the bill, of its discount and of the sheet; the later ones take the place of the earlier. */
  private values(discounts = discountValues()): BillValues {
    const values = Bill.NetVerGetBillCBParams();
    for (const [name, value] of discounts) values.set(name, value);
    for (const { dbname = '', value, children } of this.fields) {
      if (children?.length) {
        for (const child of children) values.set(child.dbname ?? '', child.value || child.defvalue);
      } else if (value !== undefined && value !== null) values.set(dbname, value);
    }
    return values;
  }

  /** Someone was chosen in a link field: asks the server what that means for the other fields. */
  async applyCallback(choice: Field): Promise<void> {
    if (!choice.callback) return;
    const event = eventName(choice) ?? '';
    const question: Question = {
      event,
      command: ['Bill', 'init', 'SYSBillFieldCallBack', event],
      values: () => this.values([]),
    };
    await tellServer(question, (answer) => {
      const callback = callbackOf(answer);
      if (callback?.scripttext?.includes(CELL_UPDATE)) runScript(callback.scripttext);
      if (callback?.newbill?.groups) this.dealCommitLayerDataData(callback);
    });
  }

  /** Plans for payments and invoices depend on one another. */
  get plans(): SheetPlans {
    return new SheetPlans(this.fields);
  }

  /** Puts the fields that the server made anew in the place of those that the sheet has. */
  dealCommitLayerDataData({ newbill }: CallbackRecord): void {
    const { datas } = this.props;
    if (!datas) return;
    const renewed = new Map(
      (newbill?.groups ?? []).flatMap(({ fields = [] }) => fields.map((field) => [field.dbname, field])),
    );
    const fields = datas.body.fields.map((field) => clone(renewed.get(field.dbname)) ?? field);
    datas.body = { ...datas.body, fields };
  }
}

const addressOfBill = () => windowDocument()?.url ?? '';

const commandOf = (button: SheetButton, values: BillValues) => ({
  url: addressOfBill(),
  envelope: window.getParams(values, 'bill', 'init', app.actionReflect[button.cmdkey ?? '']),
  button,
});

/** The bill is settled. */
const ends: ReplyStep = (reply) => {
  if (reply.script) app.sendMessage('SysRefreshAddToContract');
  return runsScript(reply);
};

/** Saves from the bottom bar: checks the form, posts it, and follows the server's answer. */
import type { BillValues } from '@/document/bill-values';
import { fieldNamed, fieldsOf, heldOrShown } from '@/document/form-fields';
import { decimalText } from '@/document/numbers';
import { fillTemplate } from '@/document/templates';
import { titleHolds } from '@/document/titles';
import { approversOf, showApprovers } from '@/frame/approvers';
import { type BottomButton, discountValues } from '@/frame/bottom-bar';
import { type Command, ignoresSaves, type ReplyStep, runCommand, whenComplete } from '@/frame/commands';
import { asksInPage, consentEnds, nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { askInPage, consentValues, dropConsent, endConsent } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import { leavePage } from '@/shell/leaving';
import type { Field } from '@/shell/page-document';
import { maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { dialogOf } from './row-deleting';

/** A button that opens a page of details. Its address is a template for the values of fields. */
interface DetailsButton extends BottomButton {
  /** The fields that the address names. */
  obj?: string[];
  /** What the address takes the place of in that of the page. */
  replaceitem?: string;
}

declare global {
  interface FormHooks {
    /** Runs a button of the bottom bar. */
    btmToolsBtnEvent(button: BottomButton): void;
    /** Asks the question in an answer; `origin` is what is posted again when the user agrees. */
    confirmDialog(answer: string, origin?: unknown): void;
  }
}

/** How a page saves that has rules of its own. */
export interface SaveRules {
  /** What a button posts; nothing when the form can't go out like this. */
  command(page: EditorPage, button: BottomButton): Command | undefined;
  steps: ReplyStep[];
  /** The window message that tells other pages of a command on its way. */
  notice?: string;
}

export async function runBottomButton(
  page: EditorPage,
  button: BottomButton,
  rules: SaveRules = { command: saveCommand, steps: replySteps },
): Promise<void> {
  if (button.type === 'back') return leavePage();
  if (ignoresSaves()) return undefined;
  return whenComplete(() => {
    const command = button.type === 'mingxi' ? detailsCommand(page, button) : rules.command(page, button);
    // The user's consent was for this one command.
    if (!command) return endConsent();
    const done = runCommand(command, rules.steps);
    if (!command.url.includes('__syscopyord')) app.sendMessage(rules.notice ?? 'onRefreshMessageFromBill');
    return done;
  }, dropConsent);
}

export function askAgain(page: EditorPage, answer: string, origin = window.originData): void {
  askInPage({ ...page.$refs, dialog: dialogOf(page) }, answer, origin);
}

function saveCommand(page: EditorPage, button: BottomButton): Command | undefined {
  if (page.isEditModel && !page.selectDi.length) {
    ui.toast(t('请选择入库明细'));
    return undefined;
  }
  if (!maySave()) return undefined;
  const { dbname, cmdkey = '' } = button;
  return formCommand(button, dbname ? app.actionReflect[cmdkey] : 'SysBillSave');
}

/** Posts the whole form. */
export function formCommand(button: BottomButton, ...command: [key?: string, text?: string]): Command {
  const values = Bill.NetVerGetBillCBParams();
  for (const [name, value] of [...discountValues(), ...Object.entries(window.ApproveData ?? {})]) {
    values.set(name, value);
  }
  return commandOf(button, windowDocument()?.url ?? '', values, ...command);
}

/** What a field posts to a page of details. */
const valueIn = (field: Field) => String(heldOrShown(field));

function detailsCommand(page: EditorPage, button: DetailsButton): Command | undefined {
  const fields = fieldsOf(page.bill.groups);
  const { url = '', body } = windowDocument() ?? {};
  if (titleHolds(body?.bill?.ui?.title, '明细') && !window.commitBillVeriffields()) return undefined;
  const values: BillValues = new Map();
  for (const field of fields) {
    const { dbname, id = '', listview } = field;
    values.set(dbname || id, listview ? Bill.GetLvwData(listview) : valueIn(field));
  }
  const address = detailsAddress(button, fields);
  const { replaceitem } = button;
  const target = replaceitem ? url.split('?')[0]!.replace(replaceitem, () => address) : address;
  return commandOf(button, window.getvirurl(target), values, button.cmdkey);
}

/** The address of a page of details, with the numbers of the records that its fields hold. */
function detailsAddress({ url = '', obj = [] }: DetailsButton, fields: Field[]): string {
  const number = (name: string) => {
    const field = obj.includes(name) ? fieldNamed(fields, name) : undefined;
    const held = field && valueIn(field);
    return Number.isNaN(Number(held)) ? held : decimalText(Number(held));
  };
  return fillTemplate(url, number, { placeholders: ['@name'], url: true, once: true });
}

function commandOf(
  button: BottomButton,
  url: string,
  values: BillValues,
  ...command: [key?: string, text?: string]
): Command {
  for (const [name, value] of consentValues()) values.set(name, value);
  return { url, envelope: window.getParams(values, 'bill', 'init', ...command), button };
}

// What the answer leads to

/** The server still has to know something: who approves, or what its sheet asks for. */
export const opensSheet: ReplyStep = ({ layers, command }) => {
  if (!layers.length) return undefined;
  const asksForApprovers = layers.some(({ title }) => title === t('选择审批人'));
  if (!asksForApprovers) window.addBillLayer(layers);
  // Without a script that posts the choice, the layer of approvers does so itself.
  else showApprovers(approversOf(layers[0]!), window.confirmSp ? undefined : command);
  return 'ends';
};

/** The steps of a save; pages differ in what becomes of a sheet. */
export const repliesWith = (sheet: ReplyStep): ReplyStep[] => [
  consentEnds,
  nothingCame,
  asksInPage,
  sheet,
  runsScript,
  opensPage,
];
const replySteps = repliesWith(opensSheet);

/** What a tool of the top bar posts. */
import { titleHolds } from '@/document/titles';
import type { BillValues } from '@/document/bill-values';
import { fieldsOf } from '@/document/form-fields';
import { isSet } from '@/document/values';
import { addressValue, withParameter } from '@/shell/addresses';
import { readCall, tryLiteral } from '@/shell/literals';
import { consentValue } from '@/shell/questions';
import { isRefused, maySave } from '@/shell/save-check';
import { windowDocument } from '@/shell/surface';
import type { Command } from './commands';
import type { SecondaryRecord } from './secondary-dialog';
import type { Tool } from './tools';

const billOf = () => windowDocument()?.body.bill;

function captionOf(): string {
  const bill = billOf();
  return bill?.caption || bill?.ui?.title || '';
}

const DETAIL = 'bill.SaveMobileListItemEditPage';

/** On pages for one detail, the private script saves: the tool names the call. */
export function savesDetail({ cmdkey = '' }: Tool): boolean {
  if (!billOf() || !Bill.SaveMobileListItemEditPage || !cmdkey.includes(`${DETAIL}(`)) return false;
  if (isRefused()) return true;
  const args = readCall(cmdkey.slice(cmdkey.indexOf(DETAIL)))?.args ?? [];
  window.bill?.SaveMobileListItemEditPage?.(...args.map((arg) => tryLiteral(arg) ?? arg));
  return true;
}

const addressChoices = ['收货地址选择', '收件地址选择', '发件地址选择'];

/** Checks the form, unless the page only shows it or the command doesn't need it. */
export function isAccepted({ dbname, caption = '' }: Tool, { isUnchecked }: Extras): boolean {
  if (isUnchecked) return !isRefused();
  const title = captionOf();
  const isChecked =
    title &&
    !titleHolds(title, '详情') &&
    !addressChoices.some((choice) => window.loadChineseWord(title).includes(choice)) &&
    !(dbname || caption).includes('App_OnDelete');
  return !isChecked || maySave();
}

/** What a command carries beside the values of the page. */
export interface Extras {
  /** A sheet or panel whose fields the user has filled in. */
  sheet?: SecondaryRecord;
  /** The save goes on with a further bill. */
  next?: string;
  /** What the form said of the one save when the tool was tapped. */
  marks?: [name: string, value: string][];
  /** What a dialog of the page has had the user choose. */
  choice?: PageRoot['dialogSureParam'];
  /** The form is saved as it stands. */
  isUnchecked?: boolean;
  /** The sign of the question that the user has agreed to. */
  sign?: string;
}

/**
 * Forms mark in fields of theirs that a save goes on with a further bill, or is for the base data of a claim, and only
 * while the tool is tapped.
 */
export const saveMarks = (): Extras['marks'] =>
  fieldsOf(window.newApp?.bill?.groups).flatMap(({ dbname = '', value }) =>
    value && ['iscontinue', 'isBaseEdit'].includes(dbname) ? [[dbname, String(value)]] : [],
  );

export function toolCommand(tool: Tool, { sheet, next, marks = [], choice, sign }: Extras): Command {
  const { body } = windowDocument() ?? {};
  const isSupplier = titleHolds(captionOf(), '供应商详情');
  const values = valuesFor(tool, isSupplier);
  for (const [name, mark] of marks) if (values.has(name)) values.set(name, mark);
  const url = addressOf(tool, Boolean(values.get('fileupload')));
  for (const { dbname = '', value } of sheet?.groups?.[0]?.fields ?? []) {
    values.set(dbname, String(value ?? ''));
  }
  if (sign) values.set(...consentValue({ id: sign, value: '1' })).set(sign, '1');
  if (choice?.key) values.set(choice.key, choice.id);
  const goesOn = next || (tool.cmdkey === 'bill.dosave.next' && tool.cmdkey);
  if (goesOn) values.set('bill_dosave_next', goesOn);

  const envelope = window.getParams(
    values,
    body?.model,
    body?.action,
    ...commandKey(tool, isSupplier, Boolean(sheet?.groups)),
  );
  return { url, envelope, button: tool };
}

/** Pages that only show a bill post nothing of it, with few exceptions. */
function valuesFor({ dbname }: Tool, isSupplier: boolean): BillValues {
  if (!billOf()) return new Map();
  window.updateListviewOfOrigin?.();
  const title = captionOf();
  const isPosted =
    isSupplier ||
    (titleHolds(title, '质检单详情') && dbname !== 'bill.approve') ||
    !window.loadChineseWord(title).includes('详情') ||
    dbname === 'btnUpdate';
  return isPosted ? Bill.NetVerGetBillCBParams() : new Map();
}

/** Commands that are written as a call name their address in it. */
function calledAddress(cmdkey: string): string | undefined {
  const call = readCall(cmdkey.replace(/^javascript:/, ''));
  if (call?.name !== 'app.OpenUrl' && call?.name !== 'window.open') return undefined;
  const [address = ''] = call.args;
  return tryLiteral<string>(address) ?? address;
}

const approvals: Record<string, string | undefined> = {
  'bill.approve': '__cmd_approve',
  'bill.updateapprove': '__cmd_updateapprove',
};

function addressOf({ cmdkey = '', dbname = '', url, openurl }: Tool, hasFiles: boolean): string {
  let address = window.getvirurl(calledAddress(cmdkey) ?? (url || openurl));
  if (hasFiles) address = withParameter(address, 'resulttype=json');
  const title = captionOf();
  const hasOwnPage =
    dbname === 'bill.approve'
      ? titleHolds(title, '质检单详情') || titleHolds(title, '工程项目详情')
      : address.includes('billtype');
  const approval = approvals[dbname];
  if (!approval || hasOwnPage) return address;
  const ord = addressValue(billOf()?.ord);
  return `${address.split('?')[0]}?__sys_msgid=sdk_sys_ApproveCallBack&__cmdtag=${approval}&ord=${ord}`;
}

/** The command key, and with server callbacks the name of the callback. */
export function commandKey(
  { cmdkey = '', dbname }: Tool,
  isSupplier = false,
  hasSheet = false,
): [key?: string, text?: string] {
  if (cmdkey === 'bill.callback') return ['SysBillCallBack', dbname];
  if (cmdkey === '_url') return [];
  if (isSupplier) return hasSheet ? ['SysBillSave'] : ['SysBillCallBack', dbname];
  const key = cmdkey === 'bill.dosave.next' ? 'SysBillSave' : app.actionReflect[cmdkey];
  return [key ?? (isSet(window.newApp?.qvml?.header.ismes) ? cmdkey : undefined)];
}

/** Some tools lead to lists in which a record is linked to this one; the page refreshes when that is done. */
export function awaitLink({ dbname, cmdkey, url = '' }: Tool): void {
  const links = dbname === 'ClickChance' && cmdkey === 'bill.callback';
  if (!links && !/fromcontract|fromprice/.test(url)) return;
  app.addMessageEvent('send2server_event', () => app.RefreshPage('self'));
}

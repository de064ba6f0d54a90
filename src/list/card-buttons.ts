/** The buttons and links of cards, and the question that some of them ask first. */
import type { CardItem } from '@/cards/card';
import { listHooks, rowAction } from '@/cards/list-script';
import { forgetQuestion, requestRowButton } from '@/cards/row-buttons';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, refreshListsSoon, runScript, tells } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import { holdPage } from '@/shell/leaving';
import type { ListView } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';
import { currentWindow } from '@/shell/surface';
import type { ListPage } from './list-page';
import { pageCommand } from './page-command';
import { isAddition, renewButtons } from './page-messages';

export function tapButton(page: ListPage, button: CardItem): Promise<void> | void {
  const { title } = page.report;
  if (button.callback || button.url === 'callback') return postWithRow(page, button);
  if (currentWindow()?.url?.includes('ProcessReportToolsAppoint'))
    return listHooks().dealProcessButtons(button);
  if (title === t('选择盘点产品') || title === t('选择产品')) return runRowAction(button);
  const label = String(button.text ?? '');
  if (button.type === 'message' && label !== t('加入合同')) return ask(page, button, label);
  return post(page, button);
}

/** Scripts may have their own way to post a button with its row. */
function postWithRow(page: ListPage, button: CardItem, consent?: Consent): Promise<void> | void {
  const { buttonRequest } = listHooks();
  if (buttonRequest) return buttonRequest(button, consent);
  return requestRowButton(page, button, { list: page.listview, consent });
}

/** The button names an action of the page's script as "window.name(lvw,rowindex)". */
function runRowAction({ formathtml = '', data, rowIndex = 0 }: CardItem): void {
  const [, name = ''] = /^\s*(?:window\.)?(\w+)\(\s*lvw\s*,\s*rowindex\s*\)\s*;?\s*$/.exec(formathtml) ?? [];
  rowAction(name)?.(data as ListView, rowIndex);
}

function ask(page: ListPage, { remark, url, params }: CardItem, label: string): void {
  // A script may have left one open.
  forgetQuestion();
  const title = remark || `${t('确认')}${label}?`;
  page.$refs.dialog?.creatDialog({ ...questionDialog(title), urlSp: url, params });
}

async function post(page: ListPage, button: CardItem): Promise<void> {
  if (isBusy()) return;
  const listData = window.msgData ?? page.upPageParams.listData;
  const values = listData === undefined ? null : { listData };
  const done = runCommand(pageCommand(page, button.url, { values }), buttonSteps(page));
  // A form that has asked for products learns of each from here.
  await (page.selectProCb ? holdPage(done) : done);
}

/** The record was changed elsewhere: the answer only says so, and refreshes. */
const refreshes: ReplyStep = ({ script, document: { scripttext = '' } }) => {
  const told = /app\.RefreshPage\(|ui\.showToast/.test(scripttext) ? scripttext : undefined;
  const notice = script.includes('app.RefreshPage(') ? script : told;
  if (!notice) return undefined;
  runScript(notice);
  return 'ends';
};

const opensPanel =
  (page: ListPage): ReplyStep =>
  ({ answer, document: { body } }) => {
    if (body?.model !== 'panel' || typeof answer !== 'object') return undefined;
    page.panelCallback(answer);
    return 'ends';
  };

const buttonSteps = (page: ListPage): ReplyStep[] => [
  nothingCame,
  refreshes,
  async ({ message, document: { body } }) => {
    if (body?.model !== 'message') return undefined;
    ui.toast(message?.text);
    await takeMessage(page, message?.text ?? '', message?.data);
    return 'ends';
  },
  tells,
  opensPanel(page),
  opensPage,
];

/** Something has been done with the row; in the choice of products, one may have been added. */
async function takeMessage(page: ListPage, text: string, data: unknown): Promise<void> {
  if (page.selectProCb && isAddition(text)) {
    window.msgDataJson = typeof data === 'string' ? data : JSON.stringify(data ?? '');
    app.sendMessage(page.selectProCb, data || '');
    // The page that counts the products will tell.
    if (window.msgDataJson.includes('buttonTxt')) return;
  }
  if (page.qvml.url?.includes('product/BillList.asp?')) app.sendMessage('RefreshBillPageList');
  await renewButtons(page);
}

/** The user agrees to what the dialog asks. */
export async function answerDialog(page: ListPage): Promise<void> {
  const { buttonConfirmData, sysbreakscriptitem_: id } = window;
  if (buttonConfirmData && id) return postWithRow(page, buttonConfirmData, { id, value: '1' });
  const { urlSp, params, title = '' } = page.$refs.dialog ?? {};
  if (isBusy()) return undefined;
  const command = pageCommand(page, urlSp, { values: params as Record<string, unknown> });
  return runCommand(command, [
    nothingCame,
    ({ message }) => {
      if (message?.target !== 'self') return undefined;
      ui.success(message.text);
      refreshListsSoon();
      return 'last';
    },
    ({ message }) => {
      if (!message?.text) return undefined;
      app.sendMessageUIRefresh(2100, command.url.includes('Remind'));
      app.sendMessage(title.includes(t('加入合同')) ? 'SysRefreshAddToContract' : 'RefreshBillPageList');
      ui.success(message.text);
      return 'ends';
    },
    opensPanel(page),
    opensPage,
  ]);
}

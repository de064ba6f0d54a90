/** Saves a report by work order, and asks what the server wants to know before it does. */
import { placeOf } from '@/document/detail-rows';
import { listViewText } from '@/document/list-view-text';
import { fieldNamed } from '@/document/form-fields';
import { nameOf } from '@/document/bill-values';
import { rowKey } from '@/document/row-key';
import { onceSaved } from '@/document/saved';
import { isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { plainEnvelope } from '@/frame/plain-envelope';
import { asksInPage, consentEnds, nothingCame, runAndStay, runScript, tells } from '@/frame/reply-steps';
import { askInPage, cancelQuestion, endConsent, giveConsent } from '@/frame/second-confirmation';
import { t } from '@/shell/language';
import { isTerminal } from '@/shell/native';
import type { Cell, ListView, ToolButton } from '@/shell/page-document';
import type { Consent } from '@/shell/questions';
import { windowDocument } from '@/shell/surface';
import type { OrderReport } from './order-report';
import { defaultsFirst, layoutValues, reportValues, withAnswers } from './report-values';

export async function saveReport(page: OrderReport, button: ToolButton): Promise<void> {
  if (isBusy()) return;
  if (!(await page.mayPostAsSeen())) return endConsent();
  page.writeRows();
  const values = reportValues({ order: defaultsFirst }).set('callctrl', 'CtrlDeleteRow');
  if (page.listField) values.set(nameOf(page.listField), listText(page));
  for (const [name, value] of layoutValues()) values.set(name, value);
  // What is left of the order by then comes anew.
  onceSaved(async () => void (page.work = ''));
  const envelope = plainEnvelope(withAnswers(values), 'bill', 'init', 'SysBillSave');
  await runCommand({ url: windowDocument()?.url ?? '', envelope, button }, [
    consentEnds,
    nothingCame,
    asksInPage,
    follow,
    tells,
  ]);
}

function listText({ lvw, billList }: OrderReport): string {
  const tasks = new Map(billList.map((card) => [card.rowKey, fieldNamed(card, 'taskCol')?.value]));
  return textWithTasks(lvw!, (row) => tasks.get(rowKey(row)));
}

/** The server reads process and task from one column. */
export function textWithTasks(list: ListView, taskOf: (row: Cell[]) => Cell | undefined): string {
  const label = placeOf(list.headers, 'ctrlCol');
  const posted = (row: Cell[]) => {
    const task = taskOf(row);
    const isNamed = task === undefined || String(row[label]).includes(t('任务'));
    return isNamed ? row : Object.assign([...row], { [label]: `${row[label]}，${task}` });
  };
  return listViewText(list, (list.rows ?? []).filter(Boolean).map(posted));
}

const follow: ReplyStep = ({ script }) => {
  if (!script) return undefined;
  if (!script.includes('window.AfterSaveConfim')) {
    // On a phone, the page stays below the one on which materials are loaded.
    const staysOpen = script.includes('MobileMaterialUseEdit.ashx?') && !isTerminal();
    return (staysOpen ? runAndStay : runScript)(script);
  }
  ui.toast(t('保存成功'));
  app.sendMessage('onRefreshMessage');
  return ui.close();
};

/** Some questions are about materials to load; the others send the user to look at something first. */
export function askForConsent(page: OrderReport, answer: string, button: unknown): void {
  page.isAboutLoading = answer.includes(t('上料'));
  askInPage(page.$refs, answer, button, page.isAboutLoading ? '确定' : '去核验');
}

/** The report goes out again with the answer. Who has something to look at first comes back to it. */
export function answerQuestion(page: OrderReport, value: Consent['value']): Promise<void> | void {
  if (value === '0' && !page.isAboutLoading) return cancelQuestion();
  const button = giveConsent(value) as ToolButton | undefined;
  return button ? page.topBarClick(button) : undefined;
}

/** The buttons beside the title of a group of detail rows. */
import { shownList } from '@/document/detail-list';
import { fillTemplate } from '@/document/templates';
import { titleHolds } from '@/document/titles';
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runsScript } from '@/frame/reply-steps';
import { questionDialog } from '@/frame/second-confirmation';
import { ownEnvelope } from '@/frame/server-links';
import type { ToolButton } from '@/shell/page-document';
import type { EditorPage } from './editor-page';

/** Icons, by what the names of their buttons hold. */
const icons = { clearall: 'clear', deleteall: 'delete', more: 'more' };

export const groupButtonIcon = ({ dbname = '' }: ToolButton): string =>
  Object.entries(icons).find(([word]) => dbname.toLowerCase().includes(word))?.[1] ?? '';

/** Whether there is anything to do for the buttons. */
export const hasLines = (page: EditorPage): boolean =>
  [page.details, shownList(page)].some((list) => page.shownCards(list).length > 0);

/** Without a button, the rows can be ticked or no longer. Ticks in other lists than the form's own stay. */
export function tapGroupButton(page: EditorPage, button?: ToolButton): Promise<void> | void {
  if (!hasLines(page)) return undefined;
  if (button?.dbname?.toLowerCase() === 'more') return openMore(button);
  if (!button || titleHolds(button.title, '编辑')) {
    page.isEditModel = !page.isEditModel;
    return page.checkAllPd(false, page.details);
  }
  page.delateDetailsItem = { item: button, index: 0, type: 1 };
  return page.$refs.dialog?.creatDialog(questionDialog(button.remark ?? ''));
}

function openMore(button: ToolButton): Promise<void> | void {
  if (isBusy()) return undefined;
  const values = Bill.NetVerGetBillCBParams();
  const address = fillTemplate(button.url ?? '', (name) => values.get(name), { url: true });
  const command = { url: window.getvirurl(address), envelope: ownEnvelope(), button };
  return runCommand(command, [nothingCame, runsScript, opensPage]);
}

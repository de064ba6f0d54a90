/** The choice of an approver that the answer to a card's button asks for. */
import { isBusy, runCommand } from '@/frame/commands';
import { nothingCame, runsScript } from '@/frame/reply-steps';
import type { ApproverChoice } from '@/frame/approver-layer';
import type { Field, PageDocument, ToolButton } from '@/shell/page-document';
import type { ListPage } from './list-page';
import { pageCommand, refreshListsSoon } from './page-command';

interface Panel {
  caption?: string;
  groups?: { fields?: Field[] }[];
  /** Cancel and OK; the latter has the address. */
  tools?: ToolButton[];
}

/**
 * Without an answer or a panel this gives an empty object, which leaves the title and the address
 * undefined instead of throwing.
 */
const panelOf = (answer: PageDocument | null) => (answer?.body.panel ?? {}) as Panel;
/**
 * The choice is the first field of the first group. An absent group or field gives an empty
 * object, so both callers can take it apart unchecked.
 */
const choiceIn = ({ groups }: Panel): Field => groups?.[0]?.fields?.[0] ?? {};

export function showPanel(page: ListPage, answer: PageDocument): void {
  page.approveData = answer;
  const panel = panelOf(answer);
  page.layerData = { ...choiceIn(panel), isRadio: true, title: panel.caption };
  page.showSpLayer = true;
}

export async function postApprover(page: ListPage, { selectId }: ApproverChoice): Promise<void> {
  if (isBusy()) return;
  const panel = panelOf(page.approveData);
  const { id, dbname = '' } = choiceIn(panel);
  // The value goes under the field's `id`, or its `dbname` when the `id` is empty: a field
  // "result" with `selectId` [1] posts result=1. Further chosen ids are not sent.
  const command = pageCommand(page, panel.tools?.[1]?.url, { values: { [id || dbname]: selectId[0] } });
  await runCommand(command, [
    nothingCame,
    ({ script }) => {
      // Until an answer gets this far the layer stays open for another try. Nothing is returned,
      // so the steps below still run.
      page.showSpLayer = false;
      if (script) app.sendMessage('onRefreshMessage');
    },
    runsScript,
    ({ message }) => {
      if (!message?.text) return;
      ui.success(message.text);
      refreshListsSoon();
    },
  ]);
}

/**
 * The choice of an approver that a panel in an answer asks for. The page keeps the answer, shows the approvers in
 * its layer and posts the one that is chosen: a form with all its values, a list alone.
 */
import type { PostedValues } from '@/shell/envelope';
import type { Field, PageDocument, ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { ApproverChoice } from './approver-layer';
import { isBusy, type ReplyStep, runCommand } from './commands';
import { closes, noDocumentCame, opensPage, refreshListsSoon, runsScript, tells } from './reply-steps';

declare global {
  interface PageRoot {
    /** The answer with the panel. */
    approveData?: PageDocument | null;
    /** The address that was answered with it. */
    commitDataUrl?: string;
    panelCallback?(answer: PageDocument, url?: string): void;
  }
  interface FormHooks {
    /** Takes the choice over on a form. */
    confirmSp?(choice: ApproverChoice): void;
  }
}

interface Panel {
  caption?: string;
  groups?: { fields?: Field[] }[];
  /** Cancel and OK; the latter has the address of a list's panel. */
  tools?: ToolButton[];
}

const panelOf = ({ approveData }: PageRoot) => (approveData?.body.panel ?? {}) as Panel;
const fieldsOf = (page: PageRoot) => panelOf(page).groups?.[0]?.fields ?? [];

function show(page: PageRoot, field: Field | undefined, title = field?.title): void {
  page.layerData = { ...field, isRadio: true, title };
  page.showSpLayer = true;
}

/** On a form the panel's first field is the level of the approval, its second the approver. */
export function showFormPanel(page: PageRoot, answer: PageDocument, url: string): void {
  Object.assign(page, { approveData: answer, commitDataUrl: url });
  show(page, fieldsOf(page)[1]);
}

export function showListPanel(page: PageRoot, answer: PageDocument): void {
  page.approveData = answer;
  show(page, fieldsOf(page)[0], panelOf(page).caption);
}

/** The level and the approver that were chosen, as they go with the values of the form. */
export function panelChoice(page: PageRoot, { selectId }: ApproverChoice): [string, unknown][] {
  const [level, approver] = fieldsOf(page);
  if (!level || !approver) return [];
  return [
    [level.id ?? '', level.value],
    [approver.id ?? '', selectId[0]],
  ];
}

/** What the server refuses may have been decided meanwhile: the lists that are open show what is so now. */
const renewsRefused: ReplyStep = ({ refusal }) => {
  if (refusal) app.sendMessage('onRefreshMessage');
};

/** Posts a choice. When a script ends the command, the lists that are open refresh. */
function post(
  page: PageRoot,
  url: string | undefined,
  values: PostedValues,
  steps: ReplyStep[],
  cmdkey?: string,
): Promise<void> {
  const { model, action } = windowDocument()?.body ?? {};
  const envelope = window.getParams(values, model, action, app.actionReflect[cmdkey ?? '']);
  return runCommand({ url: window.getvirurl(url), envelope, button: { cmdkey } }, [
    renewsRefused,
    noDocumentCame,
    ({ script }) => {
      page.showSpLayer = false;
      if (script) app.sendMessage('onRefreshMessage');
    },
    runsScript,
    ...steps,
  ]);
}

/** The level above has to approve too. */
export const opensPanel =
  (page: PageRoot): ReplyStep =>
  ({ answer, document, command: { url } }) => {
    if (document.body?.model !== 'panel') return undefined;
    page.panelCallback?.(answer as PageDocument, url);
    return 'ends';
  };

/** Where a panel of a list, or of a page to read, is posted. */
export const panelAddress = (page: PageRoot) => panelOf(page).tools?.[1]?.url;

export async function postFormApprover(
  page: PageRoot,
  choice: ApproverChoice & { cmdkey?: string },
  url = page.commitDataUrl,
): Promise<void> {
  if (window.confirmSp) return window.confirmSp(choice);
  const chosen = panelChoice(page, choice);
  if (!chosen.length) return undefined;
  const values = new Map([...Bill.NetVerGetBillCBParams(), ...chosen]);
  return post(page, url, values, [closes, tells, opensPanel(page), opensPage], choice.cmdkey);
}

const refreshesLists: ReplyStep = ({ message }) => {
  if (message?.text) refreshListsSoon();
};

export async function postListApprover(page: PageRoot, { selectId }: ApproverChoice): Promise<void> {
  if (isBusy()) return;
  const { id, dbname = '' } = fieldsOf(page)[0] ?? {};
  const values = { [id || dbname]: selectId[0] };
  await post(page, panelAddress(page), values, [refreshesLists, tells]);
}

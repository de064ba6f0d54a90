/** The choice of an approver that the answer to a tool asks for. */
import type { ApproverChoice } from '@/frame/approver-layer';
import { type ReplyStep, runCommand } from '@/frame/commands';
import { closes, nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import type { Field, PageDocument } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';

declare global {
  interface Window {
    /** Takes the choice over. */
    confirmSp?(choice: ApproverChoice): void;
  }
}

interface Panel {
  groups?: { fields?: Field[] }[];
}

/** The panel's first field is the level of the approval, its second the approver. */
const panelFields = (answer: PageDocument | null) =>
  (answer?.body.panel as Panel | undefined)?.groups?.[0]?.fields ?? [];

export function choosePanelApprover(page: EditorPage, answer: PageDocument, url: string): void {
  page.approveData = answer;
  page.commitDataUrl = url;
  page.layerData = { ...panelFields(answer)[1], isRadio: true };
  page.showSpLayer = true;
}

export async function postApprover(
  page: EditorPage,
  choice: ApproverChoice & { cmdkey?: string },
): Promise<void> {
  if (window.confirmSp) return window.confirmSp(choice);
  const [level, approver] = panelFields(page.approveData);
  if (!level || !approver) return undefined;
  const values = Bill.NetVerGetBillCBParams();
  values.set(level.id ?? '', level.value);
  values.set(approver.id ?? '', choice.selectId[0]);
  const { model, action } = windowDocument()?.body ?? {};
  const { cmdkey = '' } = choice;
  const envelope = window.getParams(values, model, action, app.actionReflect[cmdkey]);
  const command = { url: window.getvirurl(page.commitDataUrl), envelope, button: { cmdkey } };
  return runCommand(command, replySteps(page));
}

const replySteps = (page: EditorPage): ReplyStep[] => [
  nothingCame,
  ({ script }) => {
    page.showSpLayer = false;
    if (!script) return undefined;
    app.sendMessage('onRefreshMessage');
    runScript(script);
    return 'ends';
  },
  closes,
  ({ message }) => {
    if (!message) return undefined;
    ui.success(message.text);
    return 'ends';
  },
  ({ answer, document, command: { url } }) => {
    if (document.body?.model !== 'panel') return undefined;
    page.panelCallback(answer as PageDocument, url);
    return 'ends';
  },
  opensPage,
];

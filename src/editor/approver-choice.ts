/** The choice of an approver that a command's answer asks for. */
import type { Field, PageDocument, ToolButton } from '@/shell/page-document';
import { post } from '@/shell/requests';
import { currentWindow, windowDocument } from '@/shell/surface';
import type { EditorPage } from './editor-page';
import { runScript } from './requests';

declare global {
  interface Window {
    /** Takes the choice over. */
    confirmSp?(choice: ApproverChoice): void;
  }
}

/** The field whose options are the approvers. */
export interface ApproverLayer extends Field {
  isRadio?: boolean;
  commandbuttons?: ToolButton[];
}

export interface ApproverChoice {
  selectId: (string | number)[];
  cmdkey?: string;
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

export async function postApprover(page: EditorPage, choice: ApproverChoice): Promise<void> {
  if (window.confirmSp) return window.confirmSp(choice);
  const [level, approver] = panelFields(page.approveData);
  if (!level || !approver) return undefined;
  const values = Bill.NetVerGetBillCBParams();
  values.set(level.id ?? '', level.value);
  values.set(approver.id ?? '', choice.selectId[0]);
  const { model, action } = windowDocument()?.body ?? {};
  const url = window.getvirurl(page.commitDataUrl);
  const envelope = window.getParams(values, model, action, app.actionReflect[choice.cmdkey ?? '']);
  // The user has been told of a failure by then.
  const answer = await post(url, envelope).catch(() => undefined);
  if (answer) takeAnswer(page, answer, url);
  return undefined;
}

function takeAnswer(page: EditorPage, answer: PageDocument, url: string): void {
  const { callback, message, model } = answer.body;
  page.showSpLayer = false;
  if (callback?.scripttext) {
    app.sendMessage('onRefreshMessage');
    runScript(callback.scripttext);
  } else if (message?.target === 'close') {
    ui.success(message.text);
    setTimeout(() => {
      app.sendMessage('SysRefreshOpenerPage');
      app.RefreshPage();
      currentWindow()?.close();
    }, 1000);
  } else if (message) {
    ui.success(message.text);
  } else if (model === 'panel') {
    page.panelCallback(answer, url);
  } else {
    ui.CQVMLPageHandle(answer, url);
  }
}

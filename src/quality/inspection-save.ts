/**
 * Saves an inspection and follows the server's answer: a question, a script, the choice of approvers, or a notice. With
 * the approvers, everything is posted again.
 */
import type { BillValues } from '@/document/bill-values';
import type { ApproverChoice } from '@/frame/approver-layer';
import { addApprovers, approversOf, saveButtonOf, showApprovers } from '@/frame/approvers';
import { mayPost, type ReplyStep, runCommand } from '@/frame/commands';
import { noDocumentCame, tells } from '@/frame/reply-steps';
import type { ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';

export interface InspectionSave {
  /** What is posted; nothing when the form can't go out like this. */
  values(): BillValues | undefined;
  /** What the answer leads to on this page. It ends the save, or leaves it to the approvers and notices. */
  follow: ReplyStep;
  /** Servers tell the two spellings apart. */
  model?: 'bill' | 'Bill';
}

/** Most pages only care for a script. */
export const followsScript =
  (run: (script: string) => unknown): ReplyStep =>
  async ({ script }) => {
    if (!script) return undefined;
    await run(script);
    return 'ends';
  };

const asksForApprovers: ReplyStep = ({ layers }) => {
  if (!layers.length) return undefined;
  showApprovers(approversOf(layers[0]!));
  return 'ends';
};

export async function saveInspection({ values, follow, model = 'bill' }: InspectionSave): Promise<void> {
  if (!(await mayPost())) return;
  const posted = values();
  if (!posted) return;
  const envelope = window.getParams(posted, model, 'init', 'SysBillSave');
  const command = { url: windowDocument()?.url ?? '', envelope, button: {} };
  await runCommand(command, [noDocumentCame, follow, asksForApprovers, tells]);
}

/** The button of the layer of approvers that saves, as some pages post it. */
const describe = ({ uitype, dbname, title, n, ico }: ToolButton & { uitype?: string; n?: unknown }) =>
  JSON.stringify({
    TagName: uitype?.toUpperCase(),
    ID: dbname,
    Name: '',
    InnerText: title ?? '',
    Value: n,
    Ico: ico,
  });

/** Saves again with approvers, where the server wants to know by which button; nothing is posted without one. */
export async function saveByButton(save: InspectionSave, choice: ApproverChoice): Promise<void> {
  const button = saveButtonOf(choice);
  const values = () => (button ? save.values()?.set('__RealDomJSON', describe(button)) : undefined);
  await saveApproved({ ...save, values }, choice);
}

/** Saves again, with the approvers that the first save has asked for. */
export async function saveApproved(save: InspectionSave, choice: ApproverChoice): Promise<void> {
  const page = window.newApp;
  if (page) page.showSpLayer = false;
  const values = () => {
    const posted = save.values();
    return posted && addApprovers(posted, choice);
  };
  await saveInspection({ ...save, values });
}

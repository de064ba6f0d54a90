/**
 * Saves an inspection and follows the server's answer: a question, a script, the choice of approvers, or a notice. With
 * the approvers, everything is posted again.
 */
import type { BillValues } from '@/document/bill-values';
import { completeForm, isIncomplete } from '@/document/form-changes';
import { addApprovers } from '@/editor/approver-save';
import type { ApproverChoice } from '@/frame/approver-layer';
import { approversOf, showApprovers } from '@/frame/approvers';
import { type Command, holdTaps, isBusy, type ReplyStep, runCommand } from '@/frame/commands';
import { asksAtOnce, nothingCame, tells } from '@/frame/reply-steps';
import { windowDocument } from '@/shell/surface';

export interface InspectionSave {
  /** What is posted; nothing when the form can't go out like this. */
  values(): BillValues | undefined;
  /** What a script in the answer leads to. */
  follow(script: string): unknown;
  /** Servers tell the two spellings apart. */
  model?: 'bill' | 'Bill';
}

const asksForApprovers: ReplyStep = ({ layers }) => {
  if (!layers.length) return undefined;
  showApprovers(approversOf(layers[0]!));
  return 'ends';
};

export async function saveInspection({ values, follow, model = 'bill' }: InspectionSave): Promise<void> {
  if (isBusy() || (isIncomplete() && !(await holdTaps(completeForm)))) return;
  const posted = values();
  if (!posted) return;
  const followsScript: ReplyStep = async ({ script }) => {
    if (!script) return undefined;
    await follow(script);
    return 'ends';
  };
  const post = (command: Command): Promise<void> =>
    runCommand(command, [nothingCame, asksAtOnce(post), followsScript, asksForApprovers, tells]);
  const envelope = window.getParams(posted, model, 'init', 'SysBillSave');
  await post({ url: windowDocument()?.url ?? '', envelope, button: {} });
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

/**
 * Questions of the server to the commands of a page. The user's consent counts for one command: it ends with the
 * answer, with a failure, and when the user cancels.
 */
import { t } from '@/shell/language';
import { type Consent, consentValue, readQuestion } from '@/shell/questions';
import type { Dialog, DialogOptions } from './message-dialog';

declare global {
  interface Window {
    // The question of a command from the bars and sheets of a page. Private scripts read these, and keep
    // questions of their own in them.

    /** The sign of the question. */
    sysbreakscriptitem_?: string;
    /** The button, or whatever else is handled again when the user agrees. */
    originData?: unknown;
    /** The question is one of a bar or a sheet. */
    bottomToolsConfirm?: 'commit' | '';
    /** The user has agreed, and the command is on its way again. */
    btmToolsBtnEventConfirmData?: Consent | null;
    /** What a script has had the user choose; it goes with every save, and so does the last consent. */
    ApproveData?: Record<string, unknown>;
  }
}

/** The dialog for a question. */
export const questionDialog = (title: string, agree = '确定'): DialogOptions => ({
  cancelButton: true,
  cancelButtontxt: t('取消'),
  sureButtontxt: t(agree),
  title,
});

// Questions of the bars and sheets. One at a time is open in a page.

/** The dialogs of a page, by the names that its scripts use. */
interface PageDialogs {
  dialog?: Dialog;
  commitLayer?: { $refs: { dialog2?: Dialog } };
}

/** Asks in the sheet that lies over the page while that is open, else in the page's own dialog. */
export function askInPage(
  { dialog, commitLayer }: PageDialogs,
  answer: string,
  origin: unknown,
  agree?: string,
): void {
  const { sign, text } = readQuestion(answer);
  window.sysbreakscriptitem_ = sign;
  window.originData = origin;
  window.bottomToolsConfirm = 'commit';
  const isSheetOpen = window.newApp?.commitLayerData?.show;
  const place = (isSheetOpen && commitLayer?.$refs.dialog2) || dialog;
  place?.creatDialog(questionDialog(text, agree));
}

/**
 * The user agrees, or says no where that is an answer, too. Gives what is handled again; nothing when no bar or sheet has
 * asked.
 */
export function giveConsent(value: Consent['value'] = '1'): unknown {
  const { bottomToolsConfirm, originData, sysbreakscriptitem_: sign } = window;
  if (!bottomToolsConfirm || !originData || !sign) return undefined;
  window.btmToolsBtnEventConfirmData = { id: sign, value };
  return originData;
}

/** The consent that goes with the next command, if there is one. */
export function consentValues(): [string, string][] {
  const { btmToolsBtnEventConfirmData: consent, sysbreakscriptitem_: sign } = window;
  return consent && sign ? [consentValue(consent)] : [];
}

export function endConsent(): void {
  window.btmToolsBtnEventConfirmData = null;
  window.sysbreakscriptitem_ = window.bottomToolsConfirm = '';
}

/** The command isn't posted. What the user is being asked instead stays open. */
export function dropConsent(): void {
  const { btmToolsBtnEventConfirmData: consent, sysbreakscriptitem_: sign } = window;
  if (consent?.id === sign) endConsent();
  else window.btmToolsBtnEventConfirmData = null;
}

/** The user doesn't agree. */
export function cancelQuestion(): void {
  endConsent();
  window.originData = undefined;
}

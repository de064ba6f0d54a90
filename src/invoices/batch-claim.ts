/** Claims several invoices together. */
import { claimInvoicesAddress } from '@/document/claim-address';
import { holdTaps, isBusy, runCommand } from '@/frame/commands';
import { nothingCame, opensPage, runScript } from '@/frame/reply-steps';
import { readService } from '@/own-pages/service';
import { addressValue, withParameter } from '@/shell/addresses';
import { t } from '@/shell/language';
import { pause } from '@/shell/pause';
import { currentWindow } from '@/shell/surface';

/** Which of the invoices can be claimed, and what the user should know. */
interface Check {
  Msg?: string | null;
  Data?: string | null;
}

export function claimInvoices(ids: unknown[]): Promise<void> | void {
  if (!ids.length) return ui.toast(t('请选择票据'));
  if (isBusy()) return undefined;
  const envelope = window.getParams(null, 'report', 'init');
  const check = withParameter(
    currentWindow()?.url ?? '',
    `__msgId=BatchApply&ids=${addressValue(ids.join(','))}`,
  );
  return holdTaps(async () => {
    // The user has been told of a failure by then.
    const answer = await readService<Check>(check, envelope).catch(console.warn);
    if (!answer) return;
    if (answer.Msg) {
      ui.toast(answer.Msg);
      // The form covers the notice.
      await pause(1000);
    }
    await runCommand({ url: claimInvoicesAddress(answer.Data), envelope, button: {} }, [
      nothingCame,
      ({ script }) => runScript(script),
      opensPage,
    ]);
  });
}

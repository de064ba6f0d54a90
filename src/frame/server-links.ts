/** Opens further server pages. Nothing of the page that is left goes along. */
import { fillTemplate } from '@/document/templates';
import type { ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { isBusy, runCommand } from './commands';
import { nothingCame, opensPage } from './reply-steps';

/** An envelope without values, with what the page's own document says of itself. */
export function ownEnvelope(): string {
  const { model, action } = windowDocument()?.body ?? {};
  return window.getParams(null, model, action);
}

export async function openAddress(url: string): Promise<void> {
  if (!isBusy()) await runCommand({ url, envelope: ownEnvelope(), button: {} }, [nothingCame, opensPage]);
}

/** All of what a group shows a part of. */
export function openMore({ url = '' }: ToolButton): Promise<void> {
  const address = window.getvirurl(url);
  if (!address.includes('{@')) return openAddress(address);
  const values = Bill.NetVerGetBillCBParams();
  return openAddress(fillTemplate(address, (name) => encodeURIComponent(String(values.get(name) ?? ''))));
}

/** Opens further server pages. Nothing of the page that is left goes along. */
import { fillTemplate } from '@/document/templates';
import type { ToolButton } from '@/shell/page-document';
import { windowDocument } from '@/shell/surface';
import { type Command, isBusy, runCommand } from './commands';
import { nothingCame, opensPage } from './reply-steps';

/** An envelope without values, with what the page's own document says of itself. */
export function ownEnvelope(): string {
  const { model, action } = windowDocument()?.body ?? {};
  return window.getParams(null, model, action);
}

/** Opens what the server answers. A link may do something, too, about which the server asks first. */
export const openAnswer = (command: Command): Promise<void> => runCommand(command, [nothingCame, opensPage]);

export async function openAddress(url: string): Promise<void> {
  if (!isBusy()) await openAnswer({ url, envelope: ownEnvelope(), button: {} });
}

/** All of what a group shows a part of. */
export function openMore({ url = '' }: ToolButton): Promise<void> {
  const address = window.getvirurl(url);
  if (!address.includes('{@')) return openAddress(address);
  const values = Bill.NetVerGetBillCBParams();
  return openAddress(fillTemplate(address, (name) => encodeURIComponent(String(values.get(name) ?? ''))));
}

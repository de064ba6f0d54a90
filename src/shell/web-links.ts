/** Links that lead out of the client. */
import { t } from './language';
import { callService } from './native';

/**
 * Follows a link: the phone calls, writes a message or a mail, and `openPage` shows a page of the web. What else an
 * address may name, such as a file of the phone, can't be opened; `refuse` says so.
 */
export function followLink(
  address: string,
  openPage: (address: string) => void = openOutside,
  refuse: (notice: string) => void = ui.toast,
): void {
  if (/^(?:tel|sms|mailto):/i.test(address)) location.href = address;
  else if (/^https?:\/\//i.test(address)) openPage(address);
  else refuse(t('链接无法打开'));
}

const openOutside = (address: string): void => callService('ServiceManager', 'openWebVC', [address]);

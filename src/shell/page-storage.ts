/** The storage that the web views of all pages share. */
import { t } from './language';

let isTold = false;

/** Writes into the storage. A full one doesn't stop what the page does next, such as closing; the user is told once. */
export function writeShared(write: () => void): void {
  try {
    write();
  } catch {
    if (isTold) return;
    isTold = true;
    // Anything less would go with the page, which may be about to close.
    window.alert(t('手机的存储空间已满，请清理后重试'));
  }
}

/** Notices about approvals, which users can silence by kind. */
import { storedHostUrl } from '@/shell/addresses';
import { t } from '@/shell/language';
import { store, stored } from '@/shell/native';

declare global {
  interface UiMembers {
    /** Shows a notice; its first button silences all of its kind, for this user on this server. */
    approveConfirm(type: string, msg: string, options: string[]): void;
  }
}

const SILENCED = 'noNeedConfirm';

export function approveConfirm(type: string, msg: string, options: string[]): void {
  const key = storedHostUrl() + (stored('user') ?? '') + type;
  if (stored(key) === SILENCED) return;
  const btns = options.map((text, place) => ({
    text,
    onTap: () => place === 0 && store(key, SILENCED),
  }));
  void ui.confirm(msg, { title: t('提醒'), btns });
}

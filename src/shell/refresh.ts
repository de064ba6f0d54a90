/** Page refreshes, and the small commands that exist for server scripts. */
import { t } from './language';
import { callService } from './native';
import { writeShared } from './page-storage';
import { currentWindow } from './surface';

declare global {
  interface AppMembers {
    /** Asks pages to refresh: "opener", "self" or "window", or all of them. */
    RefreshPage(target?: string, refreshUrl?: string): void;
    /** A general refresh after a while, of the host's native screens too when asked. */
    sendMessageUIRefresh(delayTime: number, isNativeApp?: boolean): void;
    DataVerificationShowAlert(element: unknown, text?: string): void;
    /** Shows a notice and then closes the page. */
    uiConfirm(tips: string): Promise<void>;
    PopMessage(data: string): void;
  }
  interface Window {
    /** Sets the form's fields whose key the record holds. */
    updateFieldByKeys(data?: Record<string, string | number> | null): void;
  }
}

let closesBy = 0;
const CLOSING = 2000;

/** The page is about to close: now, or after a notice. */
export const expectClose = (delay = 0) => void (closesBy = Date.now() + delay + CLOSING);

export const isClosing = () => Date.now() < closesBy;

let readBy = 0;
/** What has just come up on a closing page can be read before it closes. */
export const letRead = () => void (readBy = Date.now() + CLOSING);
export const timeToRead = () => Math.max(0, readBy - Date.now());

/**
 * Renews the page when a message tells of changes. A page that is about to close hears nothing more: what it shows
 * may have been deleted.
 */
export function renewOn<Data>(message: string, renew: (data: Data) => unknown): void {
  app.addMessageEvent<Data>(message, (data) => {
    if (!isClosing()) renew(data);
  });
}

const refreshWindow = (recid: string | null | undefined) =>
  app.sendMessage('SysRefreshOpenerPage', { recid: recid ?? '', tabindex: 0 });

/**
 * Tells the other pages of a change after a while, in which the user reads a notice: at once when he leaves this page
 * before that. What follows then concerns this page only.
 */
export function tellSoon(delay: number, tell: () => void, then?: () => void): void {
  const page = currentWindow();
  const timer = setTimeout(() => {
    page?.removeEventListener('close', leave);
    tell();
    then?.();
  }, delay);
  function leave() {
    clearTimeout(timer);
    tell();
  }
  page?.addEventListener('close', leave);
}

export const refreshMembers = {
  RefreshPage(target, refreshUrl) {
    if (target === 'opener') {
      refreshWindow(ui.GetOpenerWindowID());
      // The labour home watches this key.
      writeShared(() => localStorage.setItem('refresh', 'true'));
    } else if (target === 'self' || target === 'window') {
      refreshWindow(currentWindow()?.id);
      window.newApp?.getListData?.(window.newApp.getQueryCondition?.());
    } else {
      app.sendMessage('onRefreshMessage');
      if (target === 'restRefreshScanBillPage') app.sendMessage(target, refreshUrl);
    }
  },

  sendMessageUIRefresh(delayTime, isNativeApp = false) {
    tellSoon(delayTime, () => {
      app.sendMessage('onRefreshMessage');
      if (isNativeApp) callService('ServiceManager', 'refreshUI', ['']);
    });
  },

  DataVerificationShowAlert(_element, text) {
    if (text) ui.toast(text);
  },

  async uiConfirm(tips) {
    const answer = await ui.confirm(tips, {
      title: t('温馨提示'),
      btns: [{ text: t('确认'), className: 'msg-confirm-btn' }],
    });
    if (answer !== 'cancel') currentWindow()?.close();
  },

  PopMessage: (data) => app.sendMessage('pop-up-window', data),
} satisfies Partial<AppMembers>;

export function updateFieldByKeys(data?: Record<string, string | number> | null): void {
  for (const group of window.newApp?.bill?.groups ?? []) {
    for (const field of group.fields) {
      const value = data?.[field.dbname || field.id || ''];
      if (value !== undefined) field.value = field.text = value;
    }
  }
}

/** The notices, wait boxes and questions of older pages. The questions are the client's own. */
import './older-pages.css';
import { takeBackKey } from '@/shell/back-key';
import { type ConfirmAnswer, dialogMembers, olderConfirm } from '@/shell/dialogs';
import { showText } from '@/shell/formatted-text';
import { isCubrel } from './environment';
import { addMembers, app, elementById, fill, info, page, ui } from './surface';

type Confirm = (message: string, fun?: ConfirmAnswer, title?: string, buttons?: string[]) => void;

declare module './surface' {
  interface OlderUi {
    /** Shows a notice for some seconds, by default for two. */
    toast(msg: unknown, delay?: number): void;
    showWaiting(msg: string): void;
    closeWaiting(): void;
    confirm: Confirm;
    plus_nativeUI_confirm: Confirm;
    plus_nativeUI_confirmclk: UiMembers['plus_nativeUI_confirmclk'];
    plus_nativeUI_confirm_fun?: ConfirmAnswer;
    ShowErrorDlg: UiMembers['ShowErrorDlg'];
    qvDialog(body?: string, callback?: () => void, title?: string): void;
    alert(message?: string, title?: string): void;
    stopBubble(event?: Event): void;
  }
  interface OlderApp {
    confirm: Confirm;
    alert(msg: string, fun?: ConfirmAnswer): void;
    settingAlert(msg: string, fun?: ConfirmAnswer): void;
  }
  interface OlderPage {
    closeDialog?(): void;
  }
}

/** A layer over the page, made when it is missing, and the part of it with the words. */
function layer(id: string): HTMLElement {
  // The body's id tells whether the layer exists, so a second call gets the same element and its
  // words can be changed in place.
  const found = elementById(`${id}_body`);
  if (found) return found;
  const [cover, body] = [id, `${id}_body`].map((name) =>
    Object.assign(document.createElement('div'), { id: name }),
  );
  cover!.append(body!);
  // Beside the page's body, not in it, so new content for the body leaves the layer alone.
  document.documentElement.append(cover!);
  return body!;
}

const TOAST = '__sys_ui_toast';
const WAIT = '__sys_ui_wait';

function toast(msg: unknown, delay?: number): void {
  // A delay of 0 falls back to 2 seconds too.
  const seconds = delay || 2;
  setTimeout(() => {
    // Has to be asked before `layer`, which makes the element.
    const isNew = !elementById(TOAST);
    const body = layer(TOAST);
    // A notice that is already on view keeps the animation it started with.
    if (isNew && seconds !== 2) body.parentElement!.style.animationDuration = `${seconds}s`;
    body.setAttribute('role', 'status');
    showText(body, String(msg).replace(/\\n/g, '\n'));
    // Each call sets a removal of its own and cancels no earlier one, so the earliest timer ends
    // the notice: shown at 300 ms and changed at 1300, it still goes at 2300.
    setTimeout(() => elementById(TOAST)?.remove(), seconds * 1000);
  }, 300);
}

function showWaiting(msg: string): void {
  const body = layer(WAIT);
  const words = document.createElement('div');
  showText(words, msg);
  fill(body, Object.assign(document.createElement('div'), { id: `${WAIT}_img` }), words);
}

/**
 * The mask is the only sign of an open question: the back key looks for it, and removing it closes
 * the box.
 */
export const confirmVeil = () => elementById('ui_confirm_mask');

function confirm(message: string, fun?: ConfirmAnswer, title?: string, buttons?: string[]): void {
  const words = document.createElement('div');
  showText(words, message);
  // An empty list of buttons counts as none given, so the usual two appear.
  olderConfirm(words, fun, title || '', buttons?.length ? buttons : ['确定', '取消']);
  // The back key closes the boxes without an answer.
  takeBackKey({ isOpen: () => Boolean(confirmVeil()), leave: () => confirmVeil()?.remove() });
}

export function installDialogs(): void {
  // The client's dialogs ask for the edition under this name.
  Object.defineProperty(window, 'applicationName', {
    configurable: true,
    // Read anew at each access, since the edition may be settled after the installation.
    // `isCubrel` is true only when `appconfig` exists, so the assertion holds.
    get: () => (isCubrel() ? page.appconfig!.appName : undefined),
  });
  addMembers(ui, {
    toast,
    showWaiting,
    closeWaiting: () => elementById(WAIT)?.remove(),
    confirm,
    plus_nativeUI_confirm: confirm,
    plus_nativeUI_confirmclk: dialogMembers.plus_nativeUI_confirmclk,
    ShowErrorDlg: dialogMembers.ShowErrorDlg,
    // The refusal stands first here, so agreeing is index 1, whereas in the default buttons of
    // `confirm` it is index 0.
    qvDialog(body, callback, title) {
      ui.confirm(
        body || '',
        ({ index }) => {
          if (index !== 1) return;
          // Set before the callback runs, so that the callback can call it without a check.
          page.closeDialog = () => {};
          callback?.();
        },
        title || info.alertTitle,
        ['取消', '确定'],
      );
    },
    // The second argument is a title here, but a function in `app.alert`.
    alert: (message, title) => ui.confirm(message || '', undefined, title || info.alertTitle, ['确定']),
    stopBubble(event) {
      // Callers that pass no event are served by the browser's current one.
      if (event?.stopPropagation) event.stopPropagation();
      else if (window.event) window.event.cancelBubble = true;
    },
  });
  addMembers(app, {
    confirm,
    alert: (msg, fun) => ui.confirm(msg, fun, info.alertTitle, ['确定']),
    settingAlert: (msg, fun) => ui.confirm(msg, fun, info.alertTitle, ['去设置']),
  });
}

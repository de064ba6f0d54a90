/** Toasts, message boxes and error dialogs, drawn over the page. */
import './dialogs.css';
import { takeBackKey } from './back-key';
import { t } from './language';
import { showText } from './formatted-text';
import { isOpening, untilOpened } from './opening';
import { expectClose, timeToRead } from './refresh';
import { currentWindow } from './surface';

declare global {
  interface UiMembers {
    showToast(msg: unknown, type?: ToastKind | null): void;
    toast(msg: unknown): void;
    success(msg: unknown): void;
    error(msg: unknown): void;
    waiting(msg: unknown): void;
    warning(msg: unknown): void;
    other(msg: unknown): void;
    /** Shows a message box; resolves with the kind of the button tapped. */
    confirm(msg: string, options?: ConfirmOptions | null): Promise<ButtonKind>;
    /** Shows a text that the client can't read. */
    ShowErrorLog(msg: string): void;
    ShowErrorDlg(title: string, message: string, errmessage: string, fun?: () => void): void;
    plus_nativeUI_confirm(
      message: string,
      fun?: ConfirmAnswer | null,
      title?: string | null,
      buttons?: string[] | null,
    ): void;
    plus_nativeUI_confirmclk(box: Element | null | undefined, index: number): void;
    plus_nativeUI_confirm_fun?: ConfirmAnswer;
    /** The name of the web view that opened this one; empty when there is none. */
    GetOpenerWindowID(): string;
    /** Brings the page to the front; the pages of hosts call it where they lead back to. */
    SetWindowFocus(): void;
  }
  interface AppMembers {
    confirm: UiMembers['plus_nativeUI_confirm'];
    /** Shows nothing. */
    alertBox(data: { title?: string; msg?: string; type?: string }): void;
  }
  interface Window {
    toastTimer?: ReturnType<typeof setTimeout>;
    /** A warning that server scripts show. */
    MobileOrderAddQuestion(msg: string): void;
    /** Keeps the event being handled from everything else. */
    noStop(): void;
    /** Server scripts put texts under the cells of a list with these. A page without cells shows a toast. */
    ListView: { SVR_ShowCellsVerifyInfo: ShowVerifyInfo; SVR_ShowCellsVerifyInfoAndScroll: ShowVerifyInfo };
    /** Names the edition of the client, where its package sets one. */
    applicationName?: string;
  }
}

/** The rows' places, and their texts, are joined where there are several. */
export type ShowVerifyInfo = (list: string, places: string | number, column: string, text?: string) => void;

/** 3 is a notice that stays until it is tapped. */
export type ToastKind = 'default' | 'success' | 'error' | 'waiting' | 'warning' | 'other' | 3;
export type ButtonKind = 'confirm' | 'cancel' | 'delete' | 'normal';

export interface ConfirmOptions {
  title?: string;
  btns?: (string | ConfirmButton)[];
}

export interface ConfirmButton {
  text: string;
  className?: string;
  style?: string | Partial<CSSStyleDeclaration>;
  /** Tells buttons of one kind apart. */
  onTap?: () => void;
}

/** Gets the tapped button; sets `disclose` to keep the box open. */
export type ConfirmAnswer = (answer: { index: number; disclose: boolean }) => void;

const TOAST_STAYS = 2000;
const CLOSE_AFTER = 500;

/** What a private script leaves out or gives as null is empty. */
type Content = Node | string | null | undefined;

function element(className: string, ...children: Content[]): HTMLElement {
  const made = document.createElement('div');
  made.className = className;
  made.append(...children.map((child) => child ?? ''));
  return made;
}

function withText(made: HTMLElement, text: string): HTMLElement {
  showText(made, text);
  return made;
}

/** The dialogs of a page lie in its body itself, where no markup from outside is. */
const inBody = (className: string) => document.querySelector<HTMLElement>(`body > .${className}`);

function toastBox(): HTMLElement {
  const found = inBody('toast-box');
  if (found) return found;
  const box = element('toast-box');
  box.id = 'toast-box';
  box.setAttribute('role', 'status');
  box.addEventListener('click', () => {
    window.noStop();
    clearTimeout(window.toastTimer);
    box.classList.remove('shown');
  });
  box.addEventListener('touchmove', stop, { passive: false });
  document.body.append(box);
  return box;
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

let notices = 0;

function showToast(msg: unknown, type?: ToastKind | null): void {
  if (msg === undefined || msg === null) return;
  notices += 1;
  const box = toastBox();
  const text = msg instanceof Error ? msg.message : String(msg);
  const notice = withText(
    element(`toast-${type || 'default'}`),
    type === 3 ? text : text.replace(/\\n/g, '\n'),
  );
  notice.id = 'toast-ctx';
  box.textContent = '';
  box.append(notice);
  box.classList.add('shown');
  clearTimeout(window.toastTimer);
  if (type !== 3) window.toastTimer = setTimeout(() => box.classList.remove('shown'), TOAST_STAYS);
}

/** How many notices the user was given. */
export const countNotices = () => notices;

function buttonKind(text: string): ButtonKind {
  if (text === t('确定') || text === t('替换')) return 'confirm';
  if (text === t('取消')) return 'cancel';
  return text === t('删除') ? 'delete' : 'normal';
}

let answers: Promise<unknown> = Promise.resolve();
/** Ends when the user has answered all that the page asks him now, and what he has agreed to has begun. */
export const questionsAreAnswered = () => answers;

/** The user is asked something. Gives what is called when he has answered. */
export function noteQuestion(): () => void {
  let end!: () => void;
  answers = Promise.all([answers, new Promise<void>((done) => (end = done))]);
  return () => void setTimeout(end);
}

/** The back key answers a question as its last button does, or the one that cancels. */
function answerOnBack(box: Element, row: Element): void {
  const buttons = Array.from(row.children) as HTMLElement[];
  const cancel = buttons.find(({ textContent }) => textContent === t('取消'));
  takeBackKey({
    isOpen: () => box.isConnected,
    leave: () => (cancel ?? buttons[buttons.length - 1]!).click(),
  });
}

function confirm(msg: string, options?: ConfirmOptions | null): Promise<ButtonKind> {
  const { title, btns } = options ?? {};
  const buttons = Array.isArray(btns) && btns.length ? btns : [t('确定')];
  const endQuestion = noteQuestion();
  return new Promise((resolve) => {
    const row = element('msg-btns');
    const body = withText(element('msg-body'), msg);
    const box = element('msg-mask', element('msg-box', element('msg-title', title || t('提示')), body, row));
    for (const item of buttons) {
      const { text, className, style, onTap }: ConfirmButton =
        typeof item === 'string' ? { text: item } : item;
      const kind = buttonKind(text);
      const button = document.createElement('button');
      button.type = 'button';
      button.textContent = text;
      button.className = `msg-btn ${className ?? (kind === 'normal' ? '' : `msg-${kind}-btn`)}`.trim();
      if (typeof style === 'string') button.style.cssText = style;
      else Object.assign(button.style, style);
      button.addEventListener('click', () => {
        box.remove();
        onTap?.();
        resolve(kind);
        endQuestion();
      });
      row.append(button);
    }
    document.body.append(box);
    answerOnBack(box, row);
  });
}

/** What each open confirm box calls. */
const confirmAnswers = new WeakMap<Element, ConfirmAnswer>();

/** The older confirm boxes lie on one veil, which goes with the last of them. */
function confirmVeil(): HTMLElement {
  const found = inBody('confirm-mask');
  if (found) return found;
  const mask = element('confirm-mask');
  mask.id = 'ui_confirm_mask';
  mask.addEventListener(
    'touchmove',
    (event) => {
      if (!(event.target as Element).closest('.confirm-body')) stop(event);
    },
    { passive: false },
  );
  document.body.append(mask);
  return mask;
}

/** The older confirm box: up to three buttons side by side, and a function for the answer. */
export function olderConfirm(
  message: Content,
  fun?: ConfirmAnswer | null,
  title?: string | null,
  buttons?: string[] | null,
): void {
  if (window.host && !location.href.includes('home/login') && currentWindow()?.children().length) {
    const text = message instanceof Node ? message.textContent : message;
    window.alert(`${title ?? ''}\r\n\r\n${text ?? ''}`);
    return;
  }
  ui.plus_nativeUI_confirm_fun = fun ?? undefined;
  const row = element('confirm-btns');
  const box = element('confirm-box', element('confirm-title', title), element('confirm-body', message), row);
  if (fun) confirmAnswers.set(box, fun);
  const shown = buttons?.length ? buttons.slice(0, 3) : [t('确定'), t('取消')];
  shown.forEach((text, index) => {
    const button = document.createElement('button');
    button.type = 'button';
    button.textContent = text;
    const isMain = shown.length > 1 && index === shown.length - 1 && window.applicationName !== 'Cubrelapp';
    // The guard against repeated taps lets "msg-btn" through: an answer may come within a second.
    button.className = isMain ? 'confirm-msg-btn confirm-main' : 'confirm-msg-btn';
    button.addEventListener('click', () => ui.plus_nativeUI_confirmclk(button, index));
    row.append(button);
  });
  confirmVeil().append(box);
  answerOnBack(box, row);
}

/** Each box answers for itself. It stays, out of sight, until its answer has been dealt with. */
function answerConfirm(tapped: Element | null | undefined, index: number): void {
  const mask = inBody('confirm-mask');
  const box = tapped?.closest('.confirm-box') ?? mask?.lastElementChild;
  if (!mask || !box) return;
  const answer = { index, disclose: false };
  mask.hidden = true;
  try {
    confirmAnswers.get(box)?.(answer);
  } finally {
    if (!answer.disclose) box.remove();
    if (mask.childElementCount) mask.hidden = false;
    else mask.remove();
  }
}

function ShowErrorDlg(title: string, message: string, errmessage: string, fun?: () => void): void {
  const details = element('confirm-details', errmessage);
  details.hidden = true;
  details.addEventListener('dblclick', () => window.alert(errmessage));
  olderConfirm(
    element('', message, details),
    (answer) => {
      if (answer.index === 0) {
        details.hidden = !details.hidden;
        const button = details.closest('.confirm-box')?.querySelector('.confirm-btns button');
        if (button) button.textContent = details.hidden ? '查看详情' : '隐藏详情';
        answer.disclose = true;
      }
      fun?.();
    },
    title,
    ['查看详情', '关闭'],
  );
}

/** Whether the user agrees. */
export const agrees = async (question: string): Promise<boolean> =>
  (await ui.confirm(question, { btns: [t('取消'), t('确定')] })) === 'confirm';

const ofKind = (kind: ToastKind) => (msg: unknown) => ui.showToast(msg, kind);

/** Closes the page after a while, in which the user reads a notice, and not before the next page is there. */
export function closeAfter(delay: number): void {
  expectClose(delay);
  setTimeout(() => {
    const page = currentWindow();
    if (timeToRead()) closeAfter(timeToRead());
    else if (isOpening()) {
      // No tap counts meanwhile. A failure can still be read then.
      expectClose(Infinity);
      void untilOpened().then(() => closeAfter(TOAST_STAYS));
    } else if (page) page.close();
    else history.back();
  }, delay);
}

export const dialogMembers = {
  showToast,
  toast: (msg) => ui.showToast(msg),
  success: ofKind('success'),
  error: ofKind('error'),
  waiting: ofKind('waiting'),
  warning: ofKind('warning'),
  other: ofKind('other'),
  confirm,
  ShowErrorLog: (msg) => void ui.confirm(msg, { title: t('错误提示'), btns: [t('确定')] }),
  ShowErrorDlg,
  plus_nativeUI_confirm: olderConfirm,
  plus_nativeUI_confirmclk: answerConfirm,
  close: () => closeAfter(CLOSE_AFTER),
  GetOpenerWindowID: () => currentWindow()?.opener()?.id ?? '',
  SetWindowFocus: () => currentWindow()?.show('none', 0),
} satisfies Partial<UiMembers>;

/** Tells the user several texts as one; nothing where there is none. */
export function tellTexts(text: string | null | undefined): void {
  const told = String(text ?? '')
    .split('|@@|')
    .filter(Boolean);
  if (told.length) ui.toast(told.join('；'));
}

export const tellVerifyInfo: ShowVerifyInfo = (_list, _places, _column, text) => tellTexts(text);

export const dialogFunctions = {
  MobileOrderAddQuestion: (msg) => void ui.confirm(msg, { title: t('警告'), btns: [t('确定')] }),
  ListView: {
    SVR_ShowCellsVerifyInfo: tellVerifyInfo,
    SVR_ShowCellsVerifyInfoAndScroll: tellVerifyInfo,
  },
  noStop() {
    const event = window.event;
    event?.stopImmediatePropagation();
    event?.preventDefault();
  },
} satisfies Partial<Window>;

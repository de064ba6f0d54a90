/** Typing on older pages: text boxes that can be emptied by a tap, the phone's keyboard, and what a phone number offers. */
import { currentWindow } from '@/shell/surface';
import { bundleIdentifier, isCubrel } from './environment';
import { pixelsCut } from './menu';
import { product } from './product';
import { appleSystem } from './services';
import { addMembers, elementById, info, page, ui } from './surface';

type TextBox = HTMLInputElement | HTMLTextAreaElement;

declare module './surface' {
  interface OlderUi {
    autoPopKeyboard(elem: HTMLElement): void;
    hideSoftKeybord(): void;
    /** Asks what to do with a phone number. */
    toloadDiv(number: string, ismobile?: unknown, erpname?: string | null, remark?: string): void;
    showFileDialog(box: HTMLElement): void;
  }
  interface OlderPage {
    addInputCloseBtnHock(cbox?: ParentNode | null): void;
    clsBtnOninputHandle(event: { target: EventTarget | null }): void;
    __showIBTCloseBtn(box: TextBox, ishow: 0 | 1): void;
    __IBTCloseBtnClick(event: Event): void;
    addSoftKeyHack(): void;
    __winresize(): void;
    handleWindowPos(): void;
    /** The keyboard has come (1) or gone (0). */
    onSoftKeyShow?(isShown: 0 | 1): void;
    __lastFocusInput?: TextBox;
    __curr_file_inputbox?: HTMLElement;
  }
}

const PICTURES = '../skin/default/img/';
const NO_PICTURE = 'boxclsx_232.png';
const clearPicture = () => (isCubrel() ? 'boxclsx_cubrel.png' : 'boxclsx.png');

/** Adds the picture to those that the box has, or changes it. */
function showClearPicture(box: TextBox, isShown: 0 | 1): void {
  const { style } = box;
  // The mark says that the picture's layer is there, so from now on only its file name is
  // exchanged and the box's own layers stay as they are.
  if (box.getAttribute('addclosebtn')) {
    const [from, to] = isShown ? [NO_PICTURE, clearPicture()] : [clearPicture(), NO_PICTURE];
    style.backgroundImage = style.backgroundImage.replace(from, to);
    return;
  }
  if (!isShown) return;
  // Read before the styles are overwritten below.
  const { backgroundImage, backgroundPosition, backgroundSize } = getComputedStyle(box);
  const size = isCubrel() ? '0.24rem 0.24rem' : '18px 18px';
  const hasOwn = backgroundImage && backgroundImage !== 'none';
  // Puts the box's own value in front, so that the lists of images, positions and sizes stay in
  // step: a box with one image gets two entries in each, a box with none gets one.
  const own = (text: string) => (hasOwn ? `${text}, ` : '');
  style.backgroundImage = `${own(backgroundImage)}url("${PICTURES}${clearPicture()}")`;
  style.backgroundPosition = `${own(pixelsCut(backgroundPosition))}98% center`;
  style.backgroundSize = `${own(pixelsCut(backgroundSize))}${size}`;
  style.backgroundRepeat = 'no-repeat';
  box.setAttribute('addclosebtn', '1');
}

function updateClearButton({ target }: { target: EventTarget | null }): void {
  const box = target as TextBox;
  if (box.readOnly || box.getAttribute('disApplyCloseButton')) return;
  if (isCubrel() && box.id === 'rndcode') return;
  // In the Cubrel edition only the focused box shows the button; elsewhere any filled one does.
  const isFocused = !isCubrel() || document.activeElement?.id === box.id;
  page.__showIBTCloseBtn(box, box.value && isFocused ? 1 : 0);
}

/** Whether a tap in a box means its clear button, at the right end. */
function isOnClearButton(box: TextBox, event: Event): boolean {
  // A touch event carries its place in `changedTouches`, a click carries it itself.
  const touch = (event as TouchEvent).changedTouches?.[0] ?? (event as MouseEvent);
  const { right, top, height } = box.getBoundingClientRect();
  const isArea = box instanceof HTMLTextAreaElement;
  // The width at the right end that counts as the button: 50 for an input at zoom 1, 100 on Apple
  // systems, and half of that at zoom 2. Text areas start from 30.
  const reach = ((isArea ? 30 : 50) * (page.__isMacOS ? 2 : 1)) / page.documentZoom;
  // In a text area the tap must also lie within 10 pixels of the middle height, so that the other
  // lines can still be tapped at their ends.
  const isBeside = isArea && Math.abs(touch.clientY - top - height / 2) > 10;
  return !isBeside && right - touch.clientX <= reach;
}

function tapBox(event: Event): void {
  const box = event.currentTarget as TextBox;
  // Kept even for a read-only box; `showTypedBox` uses it when the focus is on the body.
  page.__lastFocusInput = box;
  if (box.readOnly || !isOnClearButton(box, event)) return;
  box.value = '';
  // Setting a value from a script fires no event, so without this neither the page nor the clear
  // button would learn that the box is empty.
  box.dispatchEvent(new Event('input', { bubbles: true }));
}

const textTypes = ['text', 'password', 'number', 'tel'];

const isFree = ({ type, readOnly, disabled }: HTMLInputElement) =>
  textTypes.includes(type) && !readOnly && !disabled;

function addClearButtons(box?: ParentNode | null): void {
  const within = box ?? document;
  // Inputs that carry the mark are passed over, so a later call for new content doesn't give them
  // a second set of listeners.
  const inputs = Array.from(within.querySelectorAll<HTMLInputElement>('input:not([clsbtn])')).filter(isFree);
  for (const input of inputs) {
    input.setAttribute('clsbtn', '1');
    // Keeps the text from running under the picture.
    if (input.type !== 'number') input.style.paddingRight = '36px';
  }
  for (const box of [...inputs, ...within.querySelectorAll('textarea')]) {
    for (const type of ['input', 'focus', 'blur']) {
      // Looks the handler up at each event, so a page can replace it later.
      box.addEventListener(type, (event) => page.clsBtnOninputHandle(event));
    }
    box.addEventListener(page.__isMacOS ? 'touchstart' : 'click', tapBox);
    // Boxes that are filled from the start show their button at once.
    page.clsBtnOninputHandle({ target: box });
  }
}

/** A dot in the corner of the page, which the keyboard moves. */
const PROBE = 'xxe32cssd';
const placeOf = ({ offsetTop, offsetLeft }: HTMLElement) => ({ top: offsetTop, left: offsetLeft });

function watchKeyboard(): void {
  // The probe also marks that the resize listener is there.
  if (elementById(PROBE)) return;
  const probe = Object.assign(document.createElement('div'), { id: PROBE });
  probe.style.cssText = 'position:fixed;right:0;bottom:0;width:1px;height:1px';
  document.documentElement.append(probe);
  // The place at rest is measured after half a second; until then `onResize` does nothing, as it
  // has nothing to compare with.
  setTimeout(() => {
    const { top, left } = placeOf(probe);
    probe.setAttribute('s_top', String(top));
    probe.setAttribute('s_left', String(left));
  }, 500);
  window.addEventListener('resize', () => page.__winresize());
}

function onResize(): void {
  const probe = elementById(PROBE);
  if (!probe?.hasAttribute('s_top')) return;
  const { top, left } = placeOf(probe);
  const moved = Math.abs(top - Number(probe.getAttribute('s_top')));
  // A changed left means another width, such as after a turn of the phone, and is no keyboard.
  // Moves of 5 to 30 pixels are ignored too. With a resting top of 799, a top of 499 means open,
  // 780 is passed over, and 799 means closed.
  if (left !== Number(probe.getAttribute('s_left')) || (moved >= 5 && moved <= 30)) return;
  const isOpen = moved > 30;
  for (const part of document.querySelectorAll<HTMLElement>('div[softkey="hidden"]')) {
    part.style.display = isOpen ? 'none' : 'block';
  }
  page.onSoftKeyShow?.(isOpen ? 1 : 0);
  if (isOpen) showTypedBox();
  else fillPage();
}

/** A form shows the box that is being filled in above the keyboard. */
function showTypedBox(): void {
  // With the focus on the body, the box tapped last stands in for it. Any other element that isn't
  // a text box is left alone, and so are pages other than `bill.html`.
  const { activeElement } = document;
  const isBody = activeElement === document.body;
  if (!location.pathname.includes('bill.html') || !(isBody || activeElement?.matches('input, textarea')))
    return;
  // `false` lines the box up with the lower edge of the view, just above the keyboard.
  setTimeout(() => (isBody ? page.__lastFocusInput : activeElement)?.scrollIntoView(false), 300);
}

/**
 * Stretches content that leaves more than 100 pixels empty. With a height of 800, content from 50
 * and a footer of 50, the room is 700: content of 500 grows to 699px, content of 650 stays.
 */
function fillPage(): void {
  const content = elementById('page-content');
  if (!content) return;
  const footer = elementById('page-footer')?.offsetHeight ?? 0;
  const room = document.documentElement.clientHeight - content.offsetTop - footer;
  if (room - content.offsetHeight > 100) content.style.height = `${room - 1}px`;
}

function handleWindowPos(): void {
  try {
    const view = currentWindow()!;
    // A window that already has a level keeps it; others go one above their opener, or to 1 if
    // that has none.
    if (view.getStyle().zindex) return;
    view.setStyle({ zindex: (Number(view.opener()?.getStyle().zindex) || 0) + 1 });
  } catch {
    // The page stays where it is.
  }
}

/** iPhones keep it closed unless the user has tapped the box. */
function letScriptsOpenKeyboard(): void {
  const { ios } = window.host!;
  ios.setAttribute(ios.currentWebview(), 'setKeyboardDisplayRequiresUserAction', false);
}

const SHEET = 'toloaddiv';

function showPhoneSheet(number: string, isMobile?: unknown, name?: string | null, remark = ''): void {
  // At most one sheet is open at a time.
  elementById(SHEET)?.remove();
  const sheet = Object.assign(document.createElement('div'), { id: SHEET });
  const body = Object.assign(document.createElement('div'), { id: `${SHEET}_body` });
  const shown = name || number;
  const saves = info.items('sys.info.savephone') === '1';
  // Also true off Apple systems. It is false only from system 14 on in an app with the `webApp`
  // identifier, which is asked last because it needs the host.
  const isOlderApple = !info.IsIOS || appleSystem() < 14 || bundleIdentifier() !== product.webApp;
  const imports = !info.IsIOS && /callbox=[tp]/.test(remark);
  // The lines in their order, each with its condition. One without an action becomes the heading,
  // not a button.
  const lines: [text: string, isOffered: unknown, act?: () => void][] = [
    [`${shown}(${number})`, true],
    ['呼叫', true, () => info.tophone(number)],
    ['发送信息', isMobile, () => info.sendsms(number)],
    ['保存至联系人', saves && isOlderApple, () => info.setcontacts(name || '', number, 1, isMobile)],
    ['保存至现有联系人', saves && !info.IsIOS, () => info.setcontacts(shown, number, 2, isMobile)],
    ['导入短信记录', imports && isMobile, () => info.getSmsLog(number, remark)],
    [
      '导入通话记录',
      imports && info.items('sys.info.dhmanage') === '1',
      () => info.getCallLog(number, remark),
    ],
  ];
  for (const [text, isOffered, act] of lines) {
    if (!isOffered) continue;
    const line = document.createElement(act ? 'button' : 'div');
    line.textContent = text;
    if (act) line.addEventListener('click', act);
    else line.className = 'telfundivnum';
    body.append(line);
  }
  sheet.append(body);
  // A tap on a button bubbles up to here, so its action runs first and then the sheet goes.
  sheet.addEventListener('click', () => sheet.remove());
  document.documentElement.append(sheet);
}

export function installInputs(): void {
  addMembers(ui, {
    autoPopKeyboard(element) {
      if (/android/i.test(navigator.userAgent)) ui.setCurrWindowFocus();
      else if (/iphone|ipad/i.test(navigator.userAgent)) letScriptsOpenKeyboard();
      element.focus();
    },
    // Does nothing at the call itself; the focus is taken away when `plusready` fires.
    hideSoftKeybord: () =>
      document.addEventListener('plusready', () => (document.activeElement as HTMLElement | null)?.blur()),
    toloadDiv: showPhoneSheet,
    showFileDialog(box) {
      // Remembers which box the file is for while the dialog is open.
      page.__curr_file_inputbox = box;
      const dialog = window.host?.webview.create('../dlg/filedig.html', 'filedig');
      // The dialog gets 100 ms after its creation before it is shown and this window is dimmed.
      setTimeout(() => {
        currentWindow()?.setStyle({ mask: 'rgba(0,0,0,0.5)' });
        dialog?.show('zoom-fade-out');
      }, 100);
    },
  });
  Object.assign(page, {
    addInputCloseBtnHock: addClearButtons,
    clsBtnOninputHandle: updateClearButton,
    __showIBTCloseBtn: showClearPicture,
    __IBTCloseBtnClick({ target }) {
      const picture = target as HTMLElement;
      // The picture's id is the box's id with an ending: "tel_closbtn" empties the box "tel",
      // which must exist.
      (elementById(picture.id.replace('_closbtn', '')) as TextBox).value = '';
      picture.style.display = 'none';
    },
    addSoftKeyHack: watchKeyboard,
    __winresize: onResize,
    handleWindowPos,
  } satisfies Partial<typeof page>);
}

/** The header of an older page: its buttons get their pictures, and may open panels below it. */
import { showText } from '@/shell/formatted-text';
import { elementById, fill, page } from './surface';

declare module './surface' {
  interface OlderPage {
    _SysExtTagHandle(type?: unknown): void;
    _SysExtTagHandle2(): void;
    /** What a tap on a button does that opens a panel. */
    __sys_tip_event(src: HTMLElement, forattr: string): () => void;
    __sys_event_dis(event: Event): void;
    __sys_hide_tipPanel(): void;
  }
}

const PICTURES = '../skin/default/img/icos/';
const POINTER = 'page_tip_jt';
const SHADOW = 'page-sort-shadow';

const stopEvent = (event: Event) => event.stopPropagation();

/** A touch in or on the element closes no panel. */
function keepTouches(element: HTMLElement): void {
  // Stops the event before it reaches the document, whose listener hides the panels.
  for (const type of ['touchstart', 'touchmove', 'touchend']) element.addEventListener(type, stopEvent);
}

/**
 * Keeps the two classes opposite, since `shownTips` knows an open element by its class alone.
 */
function show(element: HTMLElement, isShown: boolean): void {
  element.classList.toggle('page-tip-show', isShown);
  element.classList.toggle('page-tip-hide', !isShown);
}

/**
 * Without a tag it finds all that is shown; the pointer is a `div` too, so it goes with the
 * panels.
 */
const shownTips = (tag = '') => Array.from(document.querySelectorAll<HTMLElement>(`${tag}.page-tip-show`));

const showShadow = (isShown: boolean) => elementById(SHADOW)?.toggleAttribute('hidden', !isShown);

function hidePanels(): void {
  for (const panel of shownTips('div')) show(panel, false);
  showShadow(false);
}

function togglePanel(button: HTMLElement, id: string): void {
  const panel = elementById(id);
  if (!panel) return;
  // Taken before anything is closed, so that it still tells below whether this panel was open at
  // the tap.
  const open = shownTips();
  for (const other of open) if (other !== panel) show(other, false);
  showShadow(false);
  // Once it is in the body, this is skipped, so the listeners aren't added at each tap.
  if (panel.parentElement !== document.body) {
    document.body.append(panel);
    keepTouches(panel);
  }
  if (open.includes(panel)) {
    // Noted before the animation is set, so that restoring them takes it away again. The wait of
    // 400 ms outlasts the 0.3 s of closing.
    const styles = open.map(({ style }) => style.cssText);
    panel.style.animation = 'page-tip-close 0.3s forwards';
    setTimeout(() => {
      open.forEach((element, place) => {
        element.style.cssText = styles[place]!;
        show(element, false);
      });
    }, 400);
    return;
  }
  show(panel, true);
  // Exists by now, because `prepareHeader` makes it as soon as one button has a panel.
  const pointer = elementById(POINTER)!;
  const { left, width } = button.getBoundingClientRect();
  // Centres the pointer on the button: with left 100 and width 40 it stands at 110px.
  pointer.style.left = `${left + width / 2 - 10}px`;
  show(pointer, true);
  // Only the panel "sort" is moved down and gets a shadow. With `.contabtip` on the page the
  // margin is 88px and the shadow starts at 138px, without it 48px and 98px.
  const below = id === 'sort' ? (document.querySelector('.contabtip') ? 88 : 48) : 0;
  pointer.style.marginTop = panel.style.marginTop = below ? `${below}px` : '';
  if (below) openShadow(50 + below);
}

function openShadow(top: number): void {
  const shadow = elementById(SHADOW) ?? Object.assign(document.createElement('div'), { id: SHADOW });
  shadow.style.top = `${top}px`;
  shadow.hidden = false;
  // Appending a shadow that is there already moves it to the end of the body.
  document.body.append(shadow);
}

function picture(path: string): HTMLImageElement {
  return Object.assign(document.createElement('img'), { src: `${PICTURES}${path}.png`, alt: '' });
}

/** Gives whether the button opens a panel. */
function prepareButton(button: HTMLElement): boolean {
  const [icon, reportIcon, panel] = ['ico', 'rep_ico', 'for'].map((name) => button.getAttribute(name));
  if (!button.className) button.className = 'l';
  // A report icon wins over a plain one, and takes no caption.
  if (reportIcon) fill(button, picture(`reptoolbar/${reportIcon}`));
  else if (icon) {
    const caption = document.createElement('span');
    caption.textContent = button.getAttribute('caption');
    fill(button, picture(`toolbar/${icon}`), caption);
  }
  if (panel) {
    button.addEventListener('click', page.__sys_tip_event(button, panel));
    // Otherwise the touch would hide the open panel first, and the click after it would open it
    // again.
    keepTouches(button);
  } else button.addEventListener('click', () => page.__sys_hide_tipPanel());
  return Boolean(panel);
}

/**
 * Any truthy `type` means the search bar instead of the page's header.
 */
function prepareHeader(type?: unknown): void {
  const bar = elementById(type ? 'sear_pa' : 'page-header');
  if (!bar) return;
  const buttons = Array.from(bar.querySelectorAll('button')).filter(({ id }) => id !== 'page_nav');
  // `map` prepares every button before the question is asked; `some` would stop at the first one
  // with a panel.
  const hasPanels = buttons.map(prepareButton).includes(true);
  if (!bar.querySelector('.page-headertitle')) {
    const title = Object.assign(document.createElement('div'), { className: 'page-headertitle' });
    showText(title, bar.getAttribute('title') ?? '');
    bar.append(title);
  }
  // The pointer also marks that the document's listeners are in place, so a second call doesn't
  // add them again.
  if (!hasPanels || elementById(POINTER)) return;
  document.body.append(
    Object.assign(document.createElement('div'), { id: POINTER, className: 'page-tip-hide' }),
  );
  for (const touch of ['touchstart', 'touchmove'])
    document.addEventListener(touch, () => page.__sys_hide_tipPanel());
}

export function installHeader(): void {
  Object.assign(page, {
    _SysExtTagHandle: prepareHeader,
    // Goes through `page`, so a page that replaces the first handler is served by its own.
    _SysExtTagHandle2: () => page._SysExtTagHandle(1),
    __sys_tip_event: (button: HTMLElement, id: string) => () => togglePanel(button, id),
    __sys_event_dis: stopEvent,
    __sys_hide_tipPanel: hidePanels,
  });
}

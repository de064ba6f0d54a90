/** The left menu of older pages: the page slides aside and uncovers it. */
import type { PageDocument } from '@/shell/page-document';
import { currentWindow } from '@/shell/surface';
import { isDevelopmentApp } from './environment';
import { addMembers, app, elementById, info, page, ui } from './surface';

declare module './surface' {
  interface OlderUi {
    ShowLeftMenu(): void;
    HideLeftMenu(): void;
    AutoShowHideMenu(): void;
  }
  interface OlderApp {
    animate(
      elem: HTMLElement,
      propertys: Record<string, string>,
      ease?: string,
      duration?: string,
      cssPropertys?: string,
      delay?: string,
    ): void;
    beginSilderLeftRight(event: Event, obj: HTMLElement, cdivfun?: () => HTMLElement): void;
  }
  interface OlderPage {
    __st_i_allw: number;
    __leftmenumoveing: 0 | 1;
    __sildermoveing: 0 | 1;
    setShowMenuPosX(posX: number): void;
    __hideLeftMenuMust(): void;
    __sys_tryLoadLeftMenuDiv(): HTMLElement;
    /** The entries of the menu as markup, the one with this address marked; nothing on a page without a menu. */
    __getLeftMenuHtml(uri: string): string | undefined;
    __lmlastsetL(obj: HTMLElement, l: number): void;
    _SysTouchHandle(): void;
    _sys_touch(event: TouchEvent): void;
    /** How many quick touches there were, and when the last one was. */
    debug_TTT: number;
    debug_Time: number;
    __czoomdt(text: string): string;
    logoimgerr(box: HTMLImageElement): void;
    onscrollEndHack(v: unknown): void;
    /** The host's slide from page to page. */
    DoBeiginSilderLeftRight?(event: Event, obj: HTMLElement, cdivfun?: () => HTMLElement): void;
  }
}

interface MenuNode {
  text?: string | null;
  url?: string | null;
  action?: string | null;
  method?: string | null;
  ico?: string | null;
  nodes?: (MenuNode | null)[] | null;
}

const PANEL = 'sys_LeftMenuDiv';
const MASK = 'leftmenumaskdiv';

/** Cuts the fractions of pixels in a pair of sizes. */
export const pixelsCut = (pair: string): string =>
  pair
    .split(' ')
    .map((size, place) => (place < 2 && size.indexOf('px') > 0 ? `${Number.parseInt(size, 10)}px` : size))
    .join(' ');

function make(
  attributes: Record<string, string | null | undefined>,
  ...children: (Node | string)[]
): HTMLElement {
  const made = document.createElement('div');
  for (const [name, value] of Object.entries(attributes)) if (value) made.setAttribute(name, value);
  made.append(...children);
  return made;
}

function menuItem({ text, url, action, method, ico }: MenuNode, current: string): HTMLElement {
  const isCurrent = (url ?? '').toLowerCase() === current;
  const icon = make({ class: 'menuico', ico: ico?.toLowerCase() });
  if (ico) icon.style.backgroundImage = `url("../skin/default/img/icos/leftmenu/${ico}.png")`;
  const sign = make({ class: `menusgn${isCurrent ? ' sel' : ''}`, id: isCurrent ? 'selmitem' : undefined });
  const id = isCurrent ? 'selmitembg' : undefined;
  const onclick = '__leftmenumoveing || ui.CQVMLPage(this)';
  return make(
    { class: 'menuitem', id, url, action, method, onclick },
    sign,
    icon,
    make({ class: 'menutxt' }, text ?? ''),
  );
}

function menuMarkup(current: string): string | undefined {
  const menu = currentWindow()?.lMenuData as PageDocument | null | undefined;
  const { sys } = (menu?.body ?? {}) as { sys?: { trees?: { nodes?: MenuNode[] } } };
  const items = sys?.trees?.nodes?.flatMap(({ text, nodes }) => [
    make({ class: 'menugroup' }, text ?? ''),
    ...(nodes ?? []).flatMap((node) => (node ? [menuItem(node, current)] : [])),
  ]);
  return items?.map(({ outerHTML }) => outerHTML).join('');
}

const slide = (element: HTMLElement, x: number) => (element.style.transform = `translate3d(${x}px,0,0)`);
const offset = () => Number(/translate3d\((-?[\d.]+)px/.exec(document.body.style.transform)?.[1] ?? 0);

/** The menu is measured when it is built, and anew once swipes are followed. */
function buildMenu(): HTMLElement {
  const found = elementById(PANEL);
  if (found && page.__st_i_allw) return found;
  const panel = found ?? makePanel();
  const width = (page.__st_i_allw = Math.floor(document.documentElement.clientWidth * 0.71));
  panel.style.width = `${width}px`;
  slide(panel, -width);
  return panel;
}

function makePanel(): HTMLElement {
  const host = info.items('hosturl') ?? '';
  const current = info.curr.url.toLowerCase().replace(`${host.toLowerCase()}/`, '');
  const logo = Object.assign(document.createElement('img'), { id: 'logoimg', alt: '' });
  logo.addEventListener('error', () => page.logoimgerr(logo));
  logo.src = `${host}/mobilephone/logo.asp?__msgid=homelogo`;
  const home = info.items('login.config.homeurl') ?? '';
  const out = Object.assign(document.createElement('button'), { id: 'loutbtn', type: 'button' });
  out.setAttribute('ico', 'lout');
  out.textContent = '退出系统';
  out.addEventListener('click', () => app.SysLoginout());
  const body = make({ id: 'menubody' });
  body.innerHTML = page.__getLeftMenuHtml(current) ?? '';
  const panel = make(
    { id: PANEL },
    make({ id: 'logodiv' }, logo),
    make(
      { id: 'homebar' },
      menuItem({ text: '首页工作台', url: home, action: '_url', ico: 'home' }, current),
    ),
    body,
    make({ id: 'syspanel' }, out),
  );
  document.documentElement.append(panel);
  const top = Number((currentWindow() as { lmsrlTop?: unknown } | undefined)?.lmsrlTop) || 0;
  if (top > 0) body.scrollTop = top;
  document.body.classList.add('DragStatusBody');
  const mask = make({ id: MASK });
  mask.hidden = true;
  document.documentElement.append(mask);
  return panel;
}

function settleSlowly(element: HTMLElement, x: number): void {
  element.style.transitionDuration = '200ms';
  element.style.animationFillMode = 'forwards';
  slide(element, x);
}

function settle(x: number): void {
  const place = Math.max(0, x);
  const panel = buildMenu();
  const mask = elementById(MASK)!;
  page.__lmlastsetL(mask, place);
  mask.style.opacity = place ? '0.5' : '0';
  page.__lmlastsetL(panel, place - page.__st_i_allw);
  page.__lmlastsetL(document.body, place);
  page.__leftmenumoveEndTime = Date.now();
  if (place) document.documentElement.scrollLeft = 0;
  setTimeout(() => (mask.hidden = !place), 200);
}

function hideAtOnce(): void {
  const panel = buildMenu();
  const mask = elementById(MASK)!;
  if (mask.hidden) return;
  mask.style.opacity = '0';
  mask.hidden = true;
  slide(panel, -page.__st_i_allw);
  slide(document.body, 0);
}

/** Follows a finger that draws the menu out or pushes it back. */
class Swipe {
  private from?: { x: number; y: number };
  private start = 0;
  private hasMoved = false;

  take(event: TouchEvent): void {
    const target = event.target as Element;
    if (page.__sildermoveing || target.closest('button, input')) return;
    const { screenX: x, screenY: y } = event.changedTouches[0]!;
    if (event.type === 'touchstart') this.begin(x, y);
    else if (!this.from) return;
    else if (event.type === 'touchmove' && y >= 0) this.move(event, x, y);
    else this.end(x);
  }

  private begin(x: number, y: number): void {
    const panel = buildMenu();
    this.from = { x, y };
    this.start = offset();
    this.hasMoved = false;
    for (const { style } of [document.body, panel, elementById(MASK)!]) {
      style.transitionDuration = style.animationFillMode = '';
    }
  }

  private move(event: TouchEvent, x: number, y: number): void {
    const dx = x - this.from!.x;
    const lead = Math.abs(dx) - Math.abs(y - this.from!.y);
    if (lead > 0 && page.__touchmoving) hideAtOnce();
    // A jump is no drag.
    if (lead <= 0 || page.__touchmoving || (lead > 100 && !this.hasMoved)) {
      this.from = { x, y };
      return;
    }
    event.preventDefault();
    const width = page.__st_i_allw;
    const place = Math.min(width, Math.max(0, this.start + dx));
    if (place === offset()) return;
    const mask = elementById(MASK)!;
    mask.hidden = false;
    mask.style.opacity = String(0.5 - ((width - place) / width) * 0.3);
    slide(mask, place);
    slide(document.body, place);
    slide(buildMenu(), Math.trunc((place - width) / 2));
    if (this.hasMoved) return;
    const header = elementById('page-header');
    if (header) header.style.position = 'absolute';
    this.hasMoved = true;
    page.__leftmenumoveing = 1;
  }

  private end(x: number): void {
    document.body.scrollLeft = document.documentElement.scrollLeft = 0;
    page.__leftmenumoveing = 0;
    if (!this.hasMoved) return;
    const width = page.__st_i_allw;
    const share = offset() / width;
    const opens = x > this.from!.x;
    const isOpen = share > 0.9 || (share >= 0.1 && (opens ? share > 0.2 : share >= 0.8));
    page.setShowMenuPosX(isOpen ? width : 0);
  }
}

function followSwipes(): void {
  slide(document.body, 0);
  page.__st_i_allw = 0;
  for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
    document.addEventListener(type, (event) => page._sys_touch(event), { passive: false });
  }
  setTimeout(buildMenu, 2000);
}

/** Four quick touches tell which page this is, where pages are tried out. */
function tellOnTouches(): void {
  document.addEventListener('touchstart', () => {
    if (!isDevelopmentApp()) return;
    page.debug_TTT = Date.now() - page.debug_Time <= 300 ? page.debug_TTT + 1 : 0;
    page.debug_Time = Date.now();
    if (page.debug_TTT <= 2) return;
    page.debug_TTT = 0;
    const parts = [
      ['App 版本', `C:${info.versionkey} U:${info.versionshoW}`],
      ['QVML-URL', currentWindow()?.url],
      ['HTML-URL', location.href],
      ['QVML-TXT', page.QVMLJSON],
    ];
    window.alert(parts.map(([name, text]) => `【${name}】：\n${text ?? ''}`).join('\n\n'));
  });
}

const hasMenu = () => Boolean(currentWindow()?.lMenuData);

export function installMenu(): void {
  const swipe = new Swipe();
  Object.assign(page, {
    __st_i_allw: 0,
    __leftmenumoveing: 0,
    __sildermoveing: 0,
    __leftmenumoveEndTime: Date.now(),
    setShowMenuPosX: settle,
    __hideLeftMenuMust: hideAtOnce,
    __sys_tryLoadLeftMenuDiv: buildMenu,
    __getLeftMenuHtml: menuMarkup,
    __lmlastsetL: settleSlowly,
    _SysTouchHandle: followSwipes,
    _sys_touch: (event) => swipe.take(event),
    debug_TTT: 0,
    debug_Time: Date.now(),
    __czoomdt: pixelsCut,
    logoimgerr(box) {
      if (box.getAttribute('iserror')) return;
      box.setAttribute('iserror', '1');
      box.src = '../skin/logo/logo-nav.png';
    },
    onscrollEndHack(v) {
      const cover = elementById('showleftmuendiv') ?? make({ id: 'showleftmuendiv' });
      cover.hidden = Number(v) !== 0;
      document.documentElement.append(cover);
    },
  } satisfies Partial<typeof page>);
  addMembers(ui, {
    ShowLeftMenu() {
      if (!hasMenu()) return;
      buildMenu();
      settle(page.__st_i_allw);
    },
    HideLeftMenu: () => void (hasMenu() && settle(0)),
    AutoShowHideMenu() {
      if (offset() <= 0) ui.ShowLeftMenu();
      else ui.HideLeftMenu();
      page.__sildermoveing = 0;
    },
  });
  addMembers(app, {
    animate(element, values, ease = 'linear', duration = '0.2s', properties = 'all', delay = '') {
      element.style.transition = `${properties} ${duration} ${ease} ${delay}`.trim();
      Object.assign(element.style, values);
    },
    beginSilderLeftRight(event, element, supply) {
      if (!page.DoBeiginSilderLeftRight) app.loadScriptFile('../skin/script/comm.SilderLeftRight.js', false);
      supply?.();
      page.DoBeiginSilderLeftRight?.(event, element, supply);
    },
  });
  tellOnTouches();
}

/** Areas of older pages that are pulled down to refresh them, and up for more. */
import { elementById, info, page } from './surface';

declare module './surface' {
  interface OlderPage {
    __handleSilderBars(): void;
    /** Makes the function that puts a pulled area back. */
    __sys_silder_silderComplete(bar: HTMLElement, ...hints: (HTMLElement | null)[]): () => void;
    /** Scrolls an element under one finger, without bars. */
    noBarsOnTouchScreen(elem: HTMLElement): void;
  }
}

/** What the page learns when a pull ends. It calls `complete` when it has done what was asked. */
interface PullEnd extends TouchEvent {
  /**
   * These three are set on the browser's own touch event by `end()`, just before the page's
   * handler is called.
   */
  type1?: string;
  sildermsgdiv?: HTMLElement;
  complete?(): void;
}

const CLASS = 'page-silderdiv';
/**
 * Limits in pixels of the damped pull, not of the finger's way. At the top, 40 still shows
 * nothing, 41 shows the first hint and 130 the second.
 */
const TOP = { pull: 40, release: 130 };
const BOTTOM = { pull: 70, release: 140 };
const NO_MORE = 'silder_null';

/**
 * Reads the inline style that `place` writes; a hint shown by a stylesheet alone doesn't count.
 */
const isShown = (hint?: HTMLElement | null) => Boolean(hint?.style.display);

/**
 * Without a `top` the whole inline style is wiped, which leaves the hint to the stylesheet.
 */
function place(hint: HTMLElement | null, top?: number): void {
  if (hint) hint.style.cssText = top === undefined ? '' : `display:block;top:${Math.trunc(top)}px`;
}

/** Shows the hint for how far an area has been pulled: the first to go on, the second to let go. */
function showHint(
  hints: (HTMLElement | null)[],
  pull: number,
  limits: typeof TOP,
  topOf: (height: number) => number,
): void {
  const shown = pull >= limits.release ? 1 : pull > limits.pull ? 0 : -1;
  hints.forEach((hint, index) => {
    if (index !== shown) return place(hint);
    // The hint has to be displayed before it is measured, since a hidden element has an
    // `offsetHeight` of 0.
    place(hint, 0);
    return place(hint, topOf(hint?.offsetHeight ?? 0));
  });
}

const hintLine = (picture: string, text: string) =>
  `<center><img src="../skin/default/img/${picture}.png" alt="" height="18"> ${text}</center>`;

const release = (bar: HTMLElement, hints: (HTMLElement | null)[]) => () => {
  bar.style.cssText = '';
  for (const hint of hints) place(hint);
  const released = hints[1];
  if (released) released.innerHTML = released.getAttribute('basehtml') ?? '';
};

/** One area under a finger. */
class PullBar {
  /**
   * Where the pull is measured from. It is unset between touches, and `move` does nothing without
   * it.
   */
  private from?: { x: number; y: number };
  /**
   * The order is fixed: top first and second, then bottom first and second. `move` slices by it
   * and `end` picks places 1 and 3.
   */
  private hints: (HTMLElement | null)[] = [];
  private bottom = 0;

  constructor(private readonly bar: HTMLElement) {}

  take(event: TouchEvent): void {
    // The value 1 turns pulling off altogether; with any other value the attribute only keeps
    // `topHint` from creating missing hints.
    if (page.__leftmenumoveing || this.bar.getAttribute('distopsider') === '1') return;
    // On `touchend` the lifted finger is no longer in `touches`, only in `changedTouches`.
    const { screenX: x, screenY: y } = event.changedTouches[event.changedTouches.length - 1]!;
    // A move to a negative coordinate falls through to `end`, so a finger that leaves the screen
    // there ends the pull.
    if (event.type === 'touchstart') this.begin(x, y);
    else if (event.type === 'touchmove' && x >= 0 && y >= 0) this.move(event, x, y);
    else this.end(event);
  }

  private begin(x: number, y: number): void {
    const { bar } = this;
    this.from = { x, y };
    this.hints = [this.topHint(1), this.topHint(2), this.bottomHint(1), this.bottomHint(2)];
    const [pull, released] = this.hints;
    if (pull && !pull.innerHTML) pull.innerHTML = hintLine('pullrefresh1', '下拉刷新');
    if (released && !released.innerHTML) released.innerHTML = hintLine('pullrefresh2', '释放刷新');
    // Measured before the area is shifted, as the bottom hints are placed from this edge while the
    // area moves.
    this.bottom = bar.getBoundingClientRect().top + bar.offsetHeight;
  }

  private topHint(number: 1 | 2): HTMLElement | null {
    const className = `${CLASS}-top${number}`;
    const found = this.bar.querySelector<HTMLElement>(`.${className}`);
    if (found || this.bar.hasAttribute('distopsider')) return found;
    const hint = Object.assign(document.createElement('div'), { className });
    this.bar.append(hint);
    return hint;
  }

  /** Those at the bottom lie in the body, where the pulled area doesn't take them along. */
  private bottomHint(number: 1 | 2): HTMLElement | null {
    // Once moved to the body, the hint can't be found inside the bar any more, so its id is kept
    // in an attribute.
    const kept = this.bar.getAttribute(`em_btm${number}`);
    if (kept) return elementById(kept);
    const hint = this.bar.querySelector<HTMLElement>(`.${CLASS}-btm${number}`);
    if (!hint) return null;
    hint.id ||= `ST${number}${Date.now()}`;
    this.bar.setAttribute(`em_btm${number}`, hint.id);
    document.body.append(hint);
    return hint;
  }

  private move(event: TouchEvent, x: number, y: number): void {
    if (!this.from) return;
    const dy = y - this.from.y;
    // A mostly sideways step restarts the measuring here: 10 across and 8 down moves the origin
    // and pulls nothing.
    if (Math.abs(x - this.from.x) >= Math.abs(dy)) {
      this.from = { x, y };
      return;
    }
    event.stopPropagation();
    page.__sildermoveing = 1;
    const { bar, hints } = this;
    // The pull lags behind the finger. A way of 200 gives 117 by the power 0.9, short of the top's
    // release limit, but 153 on iOS, which is past it.
    const pull = Math.trunc(Math.abs(dy) ** (info.IsIOS ? 0.95 : 0.9));
    // Three pixels of tolerance, because `scrollTop` can be fractional while the two heights are
    // rounded.
    const isAtEnd = bar.scrollHeight <= bar.scrollTop + bar.offsetHeight + 3;
    if (dy > 0 && bar.scrollTop === 0) {
      event.preventDefault();
      bar.style.paddingTop = `${pull}px`;
      showHint(hints.slice(0, 2), pull, TOP, (height) => (pull - height) / 2.1);
    } else if (dy < 0 && isAtEnd) {
      event.preventDefault();
      bar.style.top = `${-pull}px`;
      const bottomHints = hints.slice(2);
      if (!bottomHints.some(Boolean)) this.tellEnd(pull);
      else {
        // With the edge at 600, a pull of 100 and a hint 30 high, the hint lies at 600 - 38 - 20 =
        // 542.
        const top = (height: number) => this.bottom - Math.trunc((pull - height) / 1.8) - 20;
        showHint(bottomHints, pull, BOTTOM, top);
      }
    }
  }

  private tellEnd(pull: number): void {
    // One note serves all areas; appending it again only moves it to the end of the body.
    const note = elementById(NO_MORE) ?? Object.assign(document.createElement('div'), { id: NO_MORE });
    note.textContent = '已到页面底部';
    note.hidden = pull <= BOTTOM.pull;
    note.style.paddingBottom = `${Math.trunc((pull - 30) / 2)}px`;
    document.body.append(note);
  }

  private end(event: PullEnd): void {
    page.__sildermoveing = 0;
    this.from = undefined;
    const { bar, hints } = this;
    const complete = page.__sys_silder_silderComplete(bar, ...hints);
    const script = bar.getAttribute('onSilderEnd');
    // Only the second hints count, and they are shown from the release limit on, so a shorter pull
    // finds none.
    const released = [hints[1], hints[3]].find(isShown);
    // With nothing to ask of the page, the area goes back at once. Otherwise it stays pulled until
    // the page's handler calls `complete`.
    if (!script || !released) {
      elementById(NO_MORE)?.remove();
      return complete();
    }
    const isTop = released === hints[1];
    if (isTop) {
      // Kept before the waiting text replaces it; `release` writes it back.
      released.setAttribute('basehtml', released.innerHTML);
      released.innerHTML = '<center><i class="silderWait"></i> 正在加载，请稍候...</center>';
    }
    const type1 = isTop ? 'onSilderEnd.top' : 'onSilderEnd.bottom';
    Object.assign(event, { type1, sildermsgdiv: released, complete });
    return handlerIn(script)?.call(bar, event);
  }
}

/** The page writes it like any handler in its markup, and the browser reads it as one. */
function handlerIn(script: string): ((event: Event) => void) | null {
  const element = document.createElement('i');
  // Setting the attribute makes the browser compile the script with `event` in scope. The element
  // never enters the document, and the caller sets `this` to the bar.
  element.setAttribute('onclick', script);
  return element.onclick as ((event: Event) => void) | null;
}

function scrollByFinger(element: HTMLElement): void {
  let last = 0;
  const follow = ({ type, touches }: TouchEvent) => {
    // A second finger stops the scrolling.
    if (touches.length !== 1) return;
    const { pageY } = touches[0]!;
    // Content follows the finger: from 100 up to 90 adds 10 to `scrollTop`.
    if (type === 'touchmove') element.scrollTop += last - pageY;
    last = pageY;
  };
  // Hides the bars and stops the browser's own scrolling, while `scrollTop` can still be set by
  // script.
  element.style.overflow = 'hidden';
  element.addEventListener('touchstart', follow);
  element.addEventListener('touchmove', follow);
}

export function installPullBars(): void {
  Object.assign(page, {
    __handleSilderBars() {
      // Covers the areas present at the time of the call, so the page calls it once its markup is
      // there.
      for (const bar of document.querySelectorAll<HTMLElement>(`.${CLASS}`)) {
        const pulled = new PullBar(bar);
        for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
          // `move` calls `preventDefault`, which a passive listener would ignore, and the browser
          // would scroll along with the pull.
          bar.addEventListener(type, (event) => pulled.take(event), { passive: false });
        }
      }
    },
    __sys_silder_silderComplete: (bar, ...hints) => release(bar, hints),
    noBarsOnTouchScreen: scrollByFinger,
  } satisfies Partial<typeof page>);
}

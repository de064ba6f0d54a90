import type { AnyPage, AnySession } from './oldest-browser.ts';
import { seeAll, type Sight } from './sights.ts';
import { type Point, push, tapThrough } from './touch.ts';
import { until } from './until.ts';

const frontPage = '.web-view:not([inert]):not(.v-leave-active) iframe';

/**
 * Where a finger reaches what shows a text or is labelled with it, as soon as the page takes taps. Runs in
 * browsers, and so stands alone.
 */
function reach([frame, text]: [frame: string, text: string]): Point | undefined {
  const view = document.querySelector<HTMLIFrameElement>(frame);
  const page = view?.contentDocument;
  if (!page?.body || page.defaultView!.isFinishCallbak?.()) return undefined;
  if (page.querySelector('.toast-box.shown')) return undefined;

  const place = view!.getBoundingClientRect();
  const pointOn = (element: Element): Point | undefined => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const x = left + width / 2;
    const y = top + height / 2;
    const hit = page.elementFromPoint(x, y);
    const isReached = hit && (element.contains(hit) || hit.contains(element));
    return isReached ? { x: place.left + x, y: place.top + y } : undefined;
  };

  const labelled = `@aria-label="${text}"`;
  const showing = `text()[normalize-space()="${text}"]`;
  const containing = `text()[contains(., "${text}")]`;
  for (const condition of [labelled, showing, containing]) {
    const path = `//body//*[${condition}]`;
    const found = page.evaluate(path, page, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    for (let index = 0; index < found.snapshotLength; index++) {
      const element = found.snapshotItem(index) as Element;
      let point = pointOn(element);
      if (!point) {
        element.scrollIntoView({ block: 'center', inline: 'center' });
        point = pointOn(element);
      }
      if (point) return point;
    }
  }
  return undefined;
}

/** Waits until the page in front doesn't scroll. A tap may set it off a few frames later. Runs in browsers. */
async function comeToRest(frame: string): Promise<void> {
  const top = () => document.querySelector<HTMLIFrameElement>(frame)?.contentWindow?.pageYOffset;
  let last = top();
  for (let still = 0; still < 5; still++) {
    await new Promise(requestAnimationFrame);
    if (top() !== last) still = 0;
    last = top();
  }
}

/** Runs in browsers. */
const hasChart = (frame: string) =>
  Boolean(document.querySelector<HTMLIFrameElement>(frame)?.contentDocument?.querySelector('canvas'));

/** A hand that uses a phone in any browser, old ones too. */
export class Hand {
  constructor(
    private readonly page: AnyPage,
    private readonly session: AnySession,
    private readonly url: string,
  ) {}

  /** Opens a server page by its path below the application root, or the home. */
  async open(path: string): Promise<void> {
    await this.page.goto(`${this.url}/?${new URLSearchParams(path && { open: path })}`);
  }

  /** Waits until a finger reaches a text, and the text has come to rest. */
  async find(text: string): Promise<Point> {
    // Looking for a text scrolls to it, which would end where a page that is scrolling happens to be.
    await this.page.evaluate(comeToRest, frontPage);
    let last: Point | undefined;
    return until(async () => {
      const place = await this.page.evaluate(reach, [frontPage, text] as [string, string]);
      if (!place) throw new Error(`“${text}” doesn't come within reach`);
      const isMoving = place.x !== last?.x || place.y !== last.y;
      last = place;
      if (isMoving) throw new Error(`“${text}” doesn't come to rest`);
      return place;
    });
  }

  /** Waits until the page in front has drawn a chart. */
  async seesChart(): Promise<void> {
    await until(() => this.page.evaluate(hasChart, frontPage));
  }

  async tap(text: string): Promise<void> {
    await tapThrough(this.page, async () => {
      const touchPoints = [await this.find(text)];
      await this.session.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
      await this.session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    });
  }

  /** Pushes what shows a text to the left. */
  async swipe(text: string): Promise<void> {
    await push(this.session, await this.find(text), { x: -200, y: 0 });
  }

  /** Types into a field, which selects what it held. */
  async type(label: string, text: string): Promise<void> {
    await this.tap(label);
    await this.page.keyboard.type(text);
  }

  /** Has files get lost on their way, by patterns of their addresses. */
  async lose(urls: string[]): Promise<void> {
    await this.session.send('Network.enable');
    await this.session.send('Network.setBlockedURLs', { urls });
  }

  /** Holds a code before the camera, or before the terminal's scanner. */
  async scan(code: string): Promise<void> {
    await this.page.evaluate((code) => {
      const input = document.querySelector<HTMLInputElement>('.scanner input')!;
      input.value = code;
      input.dispatchEvent(new Event('input'));
      document.querySelector<HTMLElement>('.scanner .filled')!.click();
    }, code);
  }

  /** All that the page in front shows. */
  see(): Promise<Sight[]> {
    return this.page.evaluate(seeAll, frontPage);
  }
}

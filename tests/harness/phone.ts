import type { FrameLocator, Locator, Page, Request, Route } from 'playwright-core';
import type { Faults } from '../../erp/framework/faults.ts';
import { push, tapThrough, watchTaps } from './touch.ts';
import { until } from './until.ts';

/** How a phone is opened: a server page by its path below the application root, a terminal's maker, a language. */
interface Settings {
  open?: string;
  vendor?: 'alps';
  language?: 'en';
}

/** An envelope that a page posted. */
interface Posted {
  /** The server page's file name, without its ending. */
  page: string;
  cmdkey?: string;
  values: Record<string, unknown>;
}

function readPost(request: Request): Posted | undefined {
  const page = /\/(?:sys[^?]*\/(?=\w+\.as(?:hx|p)\b)|extrasys\/mesb\/\w+\/)(\w+)/i.exec(request.url())?.[1];
  const body = request.postData();
  // Uploads hold no values.
  if (!page || !body?.startsWith('{')) return undefined;
  const { cmdkey, datas = [] } = JSON.parse(body) as {
    cmdkey?: string;
    datas?: { id: string; val: unknown }[];
  };
  return { page, cmdkey, values: Object.fromEntries(datas.map(({ id, val }) => [id, val])) };
}

/** Reports each short notice that a page in front puts on the screen. Runs in every page, and so stands alone. */
function reportNotices(): void {
  const { reportNotice } = window as unknown as Reporting;
  /** A notice fades in: it is looked at in each frame until it shows, or is gone. */
  function watch(notice: Element): void {
    if (!notice.isConnected) return;
    const isInFront = !window.frameElement?.closest('[inert]');
    if (!isInFront || getComputedStyle(notice).visibility !== 'visible') {
      requestAnimationFrame(() => watch(notice));
    } else void reportNotice(notice.textContent!);
  }
  new MutationObserver((changes) => {
    for (const { target, addedNodes } of changes) {
      if (!(target instanceof Element) || target.getAttribute('role') !== 'status') continue;
      // The text itself may have given way to another one.
      for (const node of addedNodes) watch(node instanceof Element ? node : target);
    }
  }).observe(document, { childList: true, subtree: true });
}

const ways = { left: { x: -200, y: 0 }, right: { x: 200, y: 0 }, down: { x: 0, y: 200 } };

interface Reporting {
  reportNotice(text: string): Promise<void>;
}

/** The server does what it is asked, and nobody hears of it. */
export async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

/** A phone in the browser, as its user handles it, with an example company of its own. */
export class Phone {
  /** What was posted to server pages, the newest last. */
  readonly posted: Posted[] = [];
  /** What went wrong in the pages without anyone handling it. */
  readonly errors: Error[] = [];
  /** The notices that no one has asked for yet. */
  private notices: string[] = [];

  constructor(
    readonly window: Page,
    readonly url: string,
  ) {
    window.on('pageerror', (error) => this.errors.push(error));
    window.on('request', (request) => {
      const posted = readPost(request);
      if (posted) this.posted.push(posted);
    });
  }

  /** The values of the form that was saved last. */
  get saved(): Posted['values'] {
    return this.posted.findLast(({ cmdkey }) => cmdkey === 'SysBillSave')!.values;
  }

  /** Has the pages to come report their notices, for `isTold`, and what became of a tap, for `tap`. */
  async watchPages(): Promise<void> {
    await this.window.exposeFunction('reportNotice', (text: string) => void this.notices.push(text));
    await this.window.addInitScript(reportNotices);
    await this.window.addInitScript(watchTaps);
  }

  async start(settings: Settings = {}): Promise<void> {
    await this.window.goto(`${this.url}/?${new URLSearchParams({ ...settings })}`);
  }

  /** Gives the server trouble with the requests to come. */
  async trouble(faults: Partial<Faults>): Promise<void> {
    await fetch(`${this.url}/erp/faults`, { method: 'POST', body: JSON.stringify(faults) });
  }

  /**
   * Holds back what pages ask of the server: all of it, or what goes to a server page or holds a text, such as an
   * event or a scanned code. Gives what lets it go on after some time, by default while the form is being saved.
   */
  async hold(name?: string): Promise<(time?: number) => void> {
    const isMeant = (request: Request) =>
      !name || request.url().includes(name) || request.postData()?.includes(`"${name}"`);
    let goOn!: (time?: number) => void;
    // A form settles for a second before it is saved.
    const free = new Promise<void>((resolve) => (goOn = (time = 2000) => setTimeout(resolve, time)));
    await this.window.route('**/erp/**', async (route) => {
      if (isMeant(route.request())) await free;
      await route.fallback();
    });
    return goOn;
  }

  /** Has the pages give up on a request after a twentieth of their time. */
  async hurry(): Promise<void> {
    await this.window.addInitScript(() => {
      const { prototype } = XMLHttpRequest;
      const { set } = Object.getOwnPropertyDescriptor(prototype, 'timeout')!;
      Object.defineProperty(prototype, 'timeout', {
        set(time: number) {
          set!.call(this, time / 20);
        },
      });
    });
  }

  /** The page in front. */
  get page(): FrameLocator {
    return this.window.frameLocator('.web-view:not([inert], .v-leave-active) iframe');
  }

  /** The phone's display, for what the host itself shows over the pages. */
  get display(): Locator {
    return this.window.locator('.display');
  }

  /** The first card of a list that has the text. */
  card(text: string): Locator {
    return this.page.getByRole('article').filter({ hasText: text }).first();
  }

  /** The row of a field, by its label; inside a composite field, that of the field itself. */
  field(label: string): Locator {
    const row = this.page.locator('.field').filter({ has: this.page.getByText(label, { exact: true }) });
    return row.last();
  }

  /** The first place where the page in front shows a text. */
  private text(text: string | RegExp, options?: { exact: boolean }): Locator {
    return this.page.getByText(text, options).filter({ visible: true }).first();
  }

  private element(target: string | Locator): Locator {
    return typeof target === 'string' ? this.text(target, { exact: true }) : target;
  }

  /** Waits until the page in front shows a text. */
  async sees(text: string | RegExp): Promise<void> {
    await this.text(text).waitFor();
  }

  /** Waits until the input of a field holds a value. */
  async holds(label: string, value: string): Promise<void> {
    const input = this.field(label).getByRole('textbox');
    await until(async () => {
      const held = await input.inputValue();
      if (held !== value) throw new Error(`${label} holds “${held}” and not “${value}”`);
    });
  }

  /** Waits until a page has told something. Some notices stand for half a second, so they are noted as they come. */
  async isTold(text: string): Promise<void> {
    const place = await until(() => {
      const found = this.notices.findIndex((notice) => notice.includes(text));
      if (found < 0) throw new Error(`“${text}” wasn't told, but “${this.notices.join('”, “')}”`);
      return found;
    });
    this.notices = this.notices.slice(place + 1);
  }

  /** Waits until the page takes taps again after the last one and its notice. */
  async takesTaps(on: Locator): Promise<void> {
    await on.evaluate(async (tapped) => {
      const isAtFoot = Boolean(tapped.closest('#tools-btns'));
      const mustWait = () =>
        window.isFinishCallbak?.() ||
        document.querySelector('.toast-box.shown') ||
        (isAtFoot && window.hasClickBtnTools);
      while (mustWait()) await new Promise(requestAnimationFrame);
    });
  }

  /** Taps what carries the text, as soon as the page takes taps. */
  async tap(target: string | Locator): Promise<void> {
    const element = this.element(target);
    await tapThrough(this.window, async () => {
      await this.takesTaps(element);
      await element.tap();
    });
  }

  /** Taps, and goes back before the server has answered. */
  async tapAndLeave(target: string | Locator): Promise<void> {
    // What the page itself has still to ask for isn't held back.
    await this.takesTaps(this.element(target));
    const goOn = await this.hold();
    await this.tap(target);
    await this.goBack();
    goOn(500);
  }

  /** Pushes an element aside or pulls it down, and lets it go when the finger has come to rest. */
  async swipe(target: Locator, way: keyof typeof ways = 'left'): Promise<void> {
    await target.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    const { x, y, width, height } = (await target.boundingBox())!;
    const session = await this.window.context().newCDPSession(this.window);
    const middle = { x: x + width / 2, y: y + height / 2 };
    await push(session, middle, ways[way]);
    await session.detach();
  }

  /** Scrolls down until a text comes into sight. */
  async scrollTo(text: string): Promise<void> {
    const target = this.text(text);
    await this.display.hover({ force: true });
    while (!(await target.isVisible())) {
      // A busy page scrolls late: further turns of the wheel would carry it past the text.
      const scrolled = this.page.locator('body').evaluate(async () => {
        await new Promise((resolve) => {
          window.addEventListener('scroll', resolve, { capture: true, once: true });
          setTimeout(resolve, 300);
        });
        await new Promise(requestAnimationFrame);
      });
      await this.window.mouse.wheel(0, 600);
      await scrolled;
    }
    await target.scrollIntoViewIfNeeded();
  }

  /** Scrolls a form down to its last line; lines that come into sight may push the end further away. */
  async scrollToEnd(): Promise<void> {
    await this.page.getByRole('article').first().waitFor();
    await this.page.locator('body').evaluate(async () => {
      const { scrollingElement } = document;
      for (let height = 0; height !== scrollingElement!.scrollHeight;) {
        height = scrollingElement!.scrollHeight;
        scrollingElement!.scrollTo(0, height);
        for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      }
    });
  }

  /** Waits until so many pages are left. One that closes after it has opened the next may swallow a tap on that. */
  async hasPages(count: number): Promise<void> {
    const views = this.window.locator('.web-view');
    await until(async () => (await views.count()) === count);
  }

  async goBack(): Promise<void> {
    await this.window.getByTitle('返回 (Esc)').click();
  }

  /** Holds a code before the camera, or before the terminal's scanner. Whoever types on the phone goes on to. */
  async scan(code: string): Promise<void> {
    await this.window.getByLabel('条码').evaluate((input, code) => {
      (input as HTMLInputElement).value = code;
      input.dispatchEvent(new Event('input'));
    }, code);
    await this.window.getByRole('button', { name: '扫描' }).dispatchEvent('click');
  }

  /** Scans with the camera that a button opens, by default that of the last field with one. */
  async scanByCamera(code: string, button = this.page.getByLabel('扫一扫').last()): Promise<void> {
    await this.tap(button);
    await this.page.locator('#img-scanf').waitFor();
    await this.scan(code);
  }

  /** Waits until a page takes the codes of the terminal's scanner. */
  async scannerIsReady(): Promise<void> {
    await this.window.getByText('扫描头已就绪').waitFor();
  }

  /** The host's log, the newest line first. */
  log(): Promise<string[]> {
    return this.window.locator('.log li').allTextContents();
  }

  /** When the last answer of a server page had arrived. */
  async answeredAt(serverPage: string): Promise<number> {
    const answers = this.window
      .frames()
      .map((frame) =>
        frame.evaluate(
          (page) =>
            (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
              .filter(({ name }) => name.includes(`/${page}.ashx`))
              .map(({ responseEnd }) => performance.timeOrigin + responseEnd),
          serverPage,
        ),
      );
    return Math.max(...(await Promise.all(answers)).flat());
  }

  /** When the page in front was first painted. */
  paintedAt(): Promise<number> {
    return this.page.locator('body').evaluate(() => {
      const [paint] = performance.getEntriesByName('first-contentful-paint');
      return performance.timeOrigin + paint!.startTime;
    });
  }
}

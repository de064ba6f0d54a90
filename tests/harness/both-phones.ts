import { mkdir } from 'node:fs/promises';
import { inject } from 'vitest';
import { startServer } from '../../host/server.ts';
import { traceOf, traces } from './browser.ts';
import { device, flow } from './flow.ts';
import { Hand } from './hand.ts';
import { connectToOldest, type OldBrowser } from './oldest-browser.ts';
import { firstDifference } from './sights.ts';
import { watchTaps } from './touch.ts';
import { until } from './until.ts';

/** What a user does. A text alone is looked at and, unless it is the last, tapped. */
type Step = string | ((hand: Hand) => Promise<unknown>);

export const sees = (text: string) => (hand: Hand) => hand.find(text);
export const seesChart = (hand: Hand) => hand.seesChart();
/** Without a look: the browsers scroll apart when a field is typed into. */
export const tap = (text: string) => (hand: Hand) => hand.tap(text);
export const swipe = (text: string) => (hand: Hand) => hand.swipe(text);
export const type = (label: string, text: string) => (hand: Hand) => hand.type(label, text);
/** From then on, these files get lost on their way, and no others. */
export const loses =
  (...files: string[]) =>
  (hand: Hand) =>
    hand.lose(files);
export const scan = (code: string) => (hand: Hand) => hand.scan(code);

/** A phone in today's browser and one in the oldest. They have to show the same. */
class BothPhones {
  private readonly hands: Hand[];

  constructor(
    private readonly today: Hand,
    private readonly oldest: Hand,
  ) {
    this.hands = [today, oldest];
  }

  /** Opens a server page, or the home, and goes on from there. */
  async walk(open: string, steps: Step[]): Promise<void> {
    await this.both((hand) => hand.open(open));
    for (const [index, step] of steps.entries()) {
      if (typeof step === 'string') await this.compare(step);
      if (typeof step !== 'string') await this.both(step);
      else if (index < steps.length - 1) await this.both((hand) => hand.tap(step));
    }
  }

  private both(work: (hand: Hand) => Promise<unknown>): Promise<unknown> {
    return Promise.all(this.hands.map(work));
  }

  /** Waits until both show a text, and all else alike. */
  private async compare(text: string): Promise<void> {
    await this.both((hand) => hand.find(text));
    await until(async () => {
      const difference = firstDifference(await this.today.see(), await this.oldest.see());
      if (difference) throw new Error(`Where “${text}” shows, ${difference}`);
    });
  }
}

let connected: Promise<OldBrowser> | undefined;

/** A test on both phones. */
const bothFlow = flow.extend<{ phones: BothPhones }>({
  phones: async ({ phone, skip, task }, use) => {
    const endpoint = inject('oldestBrowser');
    if (!endpoint) return skip('The oldest browser runs on Linux only');
    const browser = await (connected ??= connectToOldest(endpoint));
    const page = await browser.newPage();
    await page.setViewport({ ...device.viewport, hasTouch: true });
    await page.evaluateOnNewDocument(watchTaps);
    page.on('pageerror', (error) => phone.errors.push(error));
    const server = await startServer({ port: 0 });

    const session = await phone.window.context().newCDPSession(phone.window);
    const today = new Hand(phone.window, session, phone.url);
    const oldest = new Hand(page, await page.target().createCDPSession(), server.url);
    await use(new BothPhones(today, oldest));

    if (phone.errors.length || task.result?.state === 'fail') {
      await mkdir(traces, { recursive: true });
      await page.screenshot({ path: `${traceOf(task.name)}-oldest.png` });
    }
    await page.close();
    await server.close();
  },
});

/** A walk begins at a server page, or at the home, and leads through screens by what is tapped there. */
type Walk = [name: string, open: string, ...way: Step[]];

export const oldestWalks = (walks: Walk[]) =>
  bothFlow.for(walks)('old terminals show %s as new phones do', ([, open, ...way], { phones }) =>
    phones.walk(open, way),
  );

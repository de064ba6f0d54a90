/** Delivers codes to the server, each once: when an answer is lost, the lines of the form tell whether the code counts. */
import { LATER } from '@/document/form-changes';
import type { ScanLines } from './scan-lines';
import { scanTask } from './scan-posts';
import { scannedCodes } from './scanned-codes';

const nothing = () => {};

export class CodeDelivery {
  readonly codes = scannedCodes(
    (code) => this.postOnce(code),
    () => this.findFirst(),
  );
  /** One that went out and brought no answer: nobody knows whether it counts. */
  private lost: string | undefined;

  constructor(
    private readonly post: (code: string) => Promise<void>,
    private readonly lines: ScanLines,
  ) {}

  get hasLost(): boolean {
    return this.lost !== undefined;
  }

  /** `again` sends it once more, where that isn't for the page's script. */
  async send(code: string, again?: () => void): Promise<void> {
    const sent = this.codes.send(code, again);
    this.codes.holdForm();
    await sent;
  }

  /** Codes that are sent again wait for this, also those that were refused; and the form waits for them. */
  private findFirst(): Promise<unknown> {
    const found = scanTask(() => this.findLost());
    this.codes.holdForm(found.then(nothing, nothing));
    return found;
  }

  /** Before anything else goes out, it has to be known what has become of the code before, and of its lines. */
  async settle(): Promise<void> {
    await this.findLost();
    await this.lines.catchUp();
  }

  private async postOnce(code: string): Promise<void> {
    // Who refuses the lines hasn't looked at the code.
    await this.settle().catch(() => Promise.reject(new Error('The lines before the code are missing')));
    try {
      await this.post(code);
    } catch (failure) {
      if (!(failure instanceof Error)) throw failure;
      this.lost = code;
      const look = () => scanTask(() => this.findLost()).catch(console.warn);
      const isThere = await this.findLost(false).catch(() => void setTimeout(look, LATER));
      if (!isThere) throw failure;
    }
  }

  /** Whether the server has counted the lost code. Its line is shown then, and it isn't sent again. */
  async findLost(isNamed = true): Promise<boolean> {
    const { lost } = this;
    if (lost === undefined) return false;
    const isThere = Boolean(window.newApp) && (await this.lines.hasMoreGoods());
    this.lost = undefined;
    if (isThere && isNamed) this.codes.forget(lost);
    return isThere;
  }
}

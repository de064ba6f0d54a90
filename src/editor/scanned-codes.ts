/**
 * Codes on their way to the server, one after the other. A code that the server hasn't taken, or of which nobody knows,
 * stays on the screen until the user has sent it again or let it go. The form isn't saved without it, unless the server
 * has refused it.
 */
import { AxiosError } from 'axios';
import { createApp, reactive } from 'vue';
import { completeChange } from '@/document/form-changes';
import { noteCode } from '@/document/quantity-steps';
import { focusedField } from '@/fields/present-fields';
import { saveHasEnded } from '@/frame/commands';
import { t } from '@/shell/language';
import { holdPage, type MissedCode, watchCodes } from '@/shell/leaving';
import { isClosing, letRead } from '@/shell/refresh';
import { countLogOuts } from '@/shell/requests';
import CodeNotices from './CodeNotices.vue';
import { scanTask } from './scan-posts';

interface Missed extends MissedCode {
  /** What the user asks for by trying again. */
  again(): void;
  /** The server has it, and the form lacks its lines. */
  isTaken?: boolean;
  /** Asks the server about it, as of when it was read first. */
  askAbout: ReturnType<typeof noteCode>;
}

/** A code as the page shows it. */
export interface ReadCode {
  text: string;
  isTicked: boolean;
}

const namesOf = (codes: Missed[]) => codes.map(({ code }) => code).join('、');

/**
 * What the server has got of the form lacks whatever is scanned now: it asks for more before it ends the save, or has saved
 * the form, which is about to close.
 */
const isPosted = () =>
  isClosing() || Boolean(window.newApp?.showSpLayer || window.newApp?.commitLayerData?.show);

export class ScannedCodes {
  /** The number of codes without an answer. */
  pending = 0;
  /** The one that was read last. */
  last: ReadCode = { text: '', isTicked: false };
  missed: Missed[] = [];
  /** Codes are ticked as soon as they are read; some pages do so when they know what has become of each. */
  ticksAtOnce = true;
  /** Under this name they hold the form. Where a form takes codes in two ways, neither lets go of the other's. */
  hold = 'scan';
  private isShown = false;
  /** How the server is asked about a code that is just being sent again. */
  private asRead: Missed['askAbout'] | undefined;

  constructor(
    private readonly post: (code: string, read: ReadCode) => Promise<unknown>,
    /** Asks which codes the server has taken though it didn't get to answer; those are forgotten here. */
    private readonly findLost?: () => Promise<unknown>,
  ) {}

  /**
   * Sends a code. `again` does so once more, where that isn't for the page's script. What has to come first may be given:
   * the code isn't taken if that fails.
   */
  async send(code: string, again = () => window.getResult(code), first?: Promise<unknown>): Promise<void> {
    if (isPosted()) this.miss(code, again);
    else await holdPage(this.deliver(code, again, first));
  }

  private async deliver(code: string, again: () => void, first?: Promise<unknown>): Promise<void> {
    // Whoever scans a refused code once more is trying again.
    this.missed = this.missed.filter((one) => !one.isRefused || one.code !== code);
    // Its pieces count on top of a quantity that was typed before, and give way to one that is typed from now on.
    focusedField()?.enter?.();
    const askAbout = this.asRead ?? noteCode();
    this.pending++;
    const last = this.read(code);
    const logOuts = countLogOuts();
    try {
      if (first) await first.catch(() => Promise.reject(new Error('What comes before the code has failed')));
      await scanTask(async () => {
        await saveHasEnded();
        if (isPosted()) throw new Error('The form was saved without the code');
        return askAbout(() => this.post(code, last));
      });
    } catch (failure) {
      const isRefused = !(failure instanceof Error) && logOuts === countLogOuts();
      this.miss(code, again, { isRefused, askAbout });
    } finally {
      this.pending--;
    }
  }

  /** Shows that a code has been read. */
  read(text: string): ReadCode {
    this.last = { text, isTicked: this.ticksAtOnce };
    this.show();
    return this.last;
  }

  /** Shows a code that isn't taken, or whose outcome can't be shown. */
  miss(code: string, again: () => void, more: Partial<Missed> = {}): void {
    this.missed.push({ code, again, askAbout: this.asRead ?? noteCode(), ...more });
    if (isClosing()) letRead();
    this.show();
  }

  private show(): void {
    if (this.isShown) return;
    this.isShown = true;
    createApp(CodeNotices, { codes: this }).mount(document.body.appendChild(document.createElement('div')));
  }

  /** Waits until the server has answered; fails while it lacks a code that it hasn't refused. */
  async settle(): Promise<void> {
    await scanTask(async () => {});
    if (this.unsettled.length) throw new AxiosError('The server lacks scanned codes');
  }

  private get unsettled(): Missed[] {
    return this.missed.filter(({ isRefused }) => !isRefused);
  }

  /**
   * The form isn't saved before the server has all codes. Who tries to save it reads which ones it lacks. One that had to
   * wait for something may not be among the others yet.
   */
  holdForm(waiting?: Promise<void>): void {
    let isSaving = false;
    void completeChange(this.hold, () => {
      const settled = waiting ? waiting.then(() => this.settle()) : this.settle();
      if (isSaving) settled.catch(() => ui.toast(`${t('扫描失败')} ${namesOf(this.unsettled)}`));
      isSaving = true;
      return settled;
    });
  }

  get missedCodes(): string {
    return namesOf(this.missed);
  }

  /** None is sent twice; while that can't be told, all wait. */
  async sendAgain(): Promise<void> {
    if (this.findLost) await this.findLost();
    for (const { again, askAbout } of this.missed.splice(0)) {
      this.asRead = askAbout;
      try {
        again();
      } finally {
        this.asRead = undefined;
      }
    }
  }

  /** The server has the code after all. */
  forget(code: string): void {
    const place = this.missed.findIndex((one) => one.code === code);
    if (place >= 0) this.missed.splice(place, 1);
  }

  /** The form has the lines of all codes that the server has taken. */
  forgetTaken(): void {
    this.missed = this.missed.filter(({ isTaken }) => !isTaken);
  }

  /** Lets go of the codes that aren't taken, or of a single one. */
  letGo(code?: string): void {
    this.missed = code ? this.missed.filter((one) => one.code !== code) : [];
  }
}

/** For a page over the camera whose codes the page below delivers: it shows which one is on its way. */
export const codesForBelow = () => reactive(new ScannedCodes(() => Promise.resolve())) as ScannedCodes;

export function scannedCodes(...given: ConstructorParameters<typeof ScannedCodes>): ScannedCodes {
  const codes = reactive(new ScannedCodes(...given)) as ScannedCodes;
  watchCodes(codes);
  return codes;
}

/**
 * Codes on their way to the server, one after the other. A code that the server hasn't taken, or of which nobody knows,
 * stays on the screen until the user has sent it again or let it go.
 */
import { AxiosError } from 'axios';
import { createApp, reactive } from 'vue';
import { completeChange } from '@/document/form-changes';
import { t } from '@/shell/language';
import CodeNotices from './CodeNotices.vue';
import { scanTask } from './scan-posts';

interface MissedCode {
  code: string;
  /** What the user asks for by trying again. */
  again(): void;
}

export class ScannedCodes {
  /** The number of codes without an answer. */
  pending = 0;
  /** The one that was read last. */
  last = '';
  missed: MissedCode[] = [];
  private isShown = false;

  constructor(
    private readonly post: (code: string) => Promise<unknown>,
    /** Asks which codes the server has taken though it didn't get to answer; those are forgotten here. */
    private readonly findLost?: () => Promise<unknown>,
  ) {}

  async send(code: string): Promise<void> {
    this.pending++;
    this.last = code;
    this.show();
    try {
      await scanTask(() => this.post(code));
    } catch {
      this.miss(code);
    } finally {
      this.pending--;
    }
  }

  /** Shows a code that isn't taken, or whose outcome can't be shown. */
  miss(code: string, again = () => window.getResult(code)): void {
    this.missed.push({ code, again });
    // Whoever is leaving the page sees it first.
    if (window.scanOverlay) window.scanOverlay.isLeaving = false;
    this.show();
  }

  private show(): void {
    if (this.isShown) return;
    this.isShown = true;
    createApp(CodeNotices, { codes: this }).mount(document.body.appendChild(document.createElement('div')));
  }

  /** Waits until the server has answered; fails while it lacks a code. */
  async settle(): Promise<void> {
    await scanTask(async () => {});
    if (this.missed.length) throw new AxiosError('The server lacks scanned codes');
  }

  /** The form isn't saved before the server has all codes. Who tries to save it reads which ones it lacks. */
  holdForm(): void {
    let isSaving = false;
    void completeChange('scan', () => {
      const settled = this.settle();
      if (isSaving) settled.catch(() => ui.toast(`${t('扫描失败')} ${this.missedCodes}`));
      isSaving = true;
      return settled;
    });
  }

  get missedCodes(): string {
    return this.missed.map(({ code }) => code).join('、');
  }

  /** None is sent twice; while that can't be told, all wait. */
  async sendAgain(): Promise<void> {
    if (this.findLost) await this.findLost();
    for (const { again } of this.missed.splice(0)) again();
  }

  /** The server has the code after all. */
  forget(code: string): void {
    const place = this.missed.findIndex((one) => one.code === code);
    if (place >= 0) this.missed.splice(place, 1);
  }

  /** Lets go of the codes that aren't taken, or of a single one. */
  letGo(code?: string): void {
    this.missed = code ? this.missed.filter((one) => one.code !== code) : [];
  }
}

export const scannedCodes = (...given: ConstructorParameters<typeof ScannedCodes>) =>
  reactive(new ScannedCodes(...given)) as ScannedCodes;

/**
 * Codes on their way to the server, one after the other. A code that the server hasn't taken, or of which nobody knows,
 * stays on the screen until the user has sent it again or let it go.
 */
import { createApp, reactive } from 'vue';
import MissedCodes from './MissedCodes.vue';
import { scanTask } from './scan-posts';

interface MissedCode {
  code: string;
  /** What the user asks for by trying again. */
  again(): void;
}

export class ScannedCodes {
  /** The number of codes without an answer. */
  pending = 0;
  missed: MissedCode[] = [];
  private isShown = false;

  constructor(
    private readonly post: (code: string) => Promise<void>,
    /** Called when a request has failed on its way: the server may have taken the code. */
    private readonly lookAgain?: () => void,
  ) {}

  async send(code: string): Promise<void> {
    this.pending++;
    try {
      await scanTask(() => this.post(code));
    } catch (failure) {
      this.miss(code);
      if (failure instanceof Error) this.lookAgain?.();
    } finally {
      this.pending--;
    }
  }

  /** Shows a code that isn't taken, or whose outcome can't be shown. */
  miss(code: string, again = () => window.getResult(code)): void {
    this.missed.push({ code, again });
    // Whoever is leaving the page sees it first.
    if (window.scanOverlay) window.scanOverlay.isLeaving = false;
    if (this.isShown) return;
    this.isShown = true;
    createApp(MissedCodes, { codes: this }).mount(document.body.appendChild(document.createElement('div')));
  }

  sendAgain(): void {
    for (const { again } of this.missed.splice(0)) again();
  }

  letGo(): void {
    this.missed = [];
  }
}

export const scannedCodes = (...given: ConstructorParameters<typeof ScannedCodes>) =>
  reactive(new ScannedCodes(...given)) as ScannedCodes;

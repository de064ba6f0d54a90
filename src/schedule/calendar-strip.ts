/**
 * The days or weeks of a calendar on a strip, with those before and after them beside it. It follows the finger, and glides
 * on to the side that it was pushed to. Nothing is drawn anew meanwhile: the strip alone moves.
 */

/** How long it takes a whole side to go by, in ms. */
const SIDE = 500;
/** A tap follows the touch within this time, in ms. */
const TAP = 50;

export class CalendarStrip {
  private finger?: { from: number; shift: number };
  private hasMoved = false;
  private turn?: ReturnType<typeof setTimeout>;
  private rest?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly strip: () => HTMLElement | undefined,
    private readonly step: (way: -1 | 1) => void,
    /** A push that isn't longer than this leads nowhere, in px. */
    private readonly least = 1,
  ) {}

  touch({ touches }: TouchEvent): void {
    this.finger = touches.length === 1 ? { from: touches[0]!.clientX, shift: this.shift() } : undefined;
    this.hasMoved = false;
  }

  move({ touches }: TouchEvent): void {
    if (!this.finger) return;
    this.hasMoved = true;
    this.place(this.finger.shift + touches[0]!.clientX - this.finger.from);
  }

  release({ changedTouches, touches }: TouchEvent): void {
    const { finger } = this;
    this.finger = undefined;
    const distance = finger && !touches.length ? changedTouches[0]!.clientX - finger.from : 0;
    if (Math.abs(distance) <= this.least) return this.glide(this.shift());
    const step = () => this.step(distance > 0 ? -1 : 1);
    // Browsers take a small movement for a tap, and don't tell of it before.
    if (this.hasMoved) step();
    else this.turn = setTimeout(step, TAP);
    return undefined;
  }

  /** The finger has only trembled. */
  tap(): void {
    clearTimeout(this.turn);
  }

  /** What was shown has gone to a side: the strip starts there, and glides to its place. */
  follow(way: number): void {
    const { offsetWidth } = this.strip()!.parentElement!;
    this.glide(Math.max(-offsetWidth, Math.min(offsetWidth, this.shift() + Math.sign(way) * offsetWidth)));
  }

  /** How far the strip is out of its place, in px, also while it glides. */
  private shift(): number {
    const strip = this.strip()!;
    const { left, width } = strip.getBoundingClientRect();
    return left + width / 3 - strip.parentElement!.getBoundingClientRect().left;
  }

  private place(shift: number, time = 0): void {
    const { style, classList } = this.strip()!;
    classList.add('moving');
    style.transition = time ? `transform ${time}ms linear` : 'none';
    style.transform = shift ? `translate3d(${shift}px, 0, 0)` : '';
    clearTimeout(this.rest);
  }

  private glide(from: number): void {
    this.place(from);
    const strip = this.strip()!;
    const time = (Math.abs(from) / (strip.parentElement!.offsetWidth || 1)) * SIDE;
    this.place(0, time);
    this.rest = setTimeout(() => strip.classList.remove('moving'), time);
  }
}

/** The pulls at the ends of a list: down at its top to refresh it, up at its end for more. */

/** The names are those of the older client, in which the list moved the other way. */
export type PullEvent = 'pullup' | 'pulldown';

/** What pages call. */
export interface ScrollAreaMethods {
  /** What the page was asked to load has come, or has failed. */
  loadEnd(): void;
  /** There are new rows. */
  updateScrollHeight(): void;
  scollTop(): void;
  $refs: { scrollBox?: HTMLElement };
}

/** The pull, in px, from which on letting go loads something, and how far the list follows. */
const ENOUGH = 25;
const FARTHEST = 50;

export class ListPulls {
  /** How far the list is pulled out of its place, in px; down is positive. */
  shift = 0;
  /** The list follows the finger, and doesn't glide. */
  isHeld = false;
  /** The page is loading and hasn't said that it is done: no pull counts. */
  isLoading = false;
  private pull?: { event: PullEvent; from: number };
  private armed?: PullEvent;

  constructor(private readonly hasMore: () => boolean) {}

  touch(): void {
    this.isHeld = true;
  }

  /** The finger has moved. Tells whether it pulls the list, which then must not scroll. */
  move(y: number, isAtTop: boolean, isAtEnd: boolean): boolean {
    if (this.isLoading) return false;
    const event = isAtTop ? 'pullup' : isAtEnd && this.hasMore() ? 'pulldown' : undefined;
    if (this.pull?.event !== event) {
      this.pull = event && { event, from: y };
      this.shift = 0;
    }
    if (!this.pull) return false;
    const direction = event === 'pullup' ? 1 : -1;
    const distance = Math.min(FARTHEST, Math.max(0, (y - this.pull.from) * direction));
    this.shift = distance * direction;
    if (distance > ENOUGH) this.armed = event;
    return distance > 0;
  }

  /** The finger has left. Gives what the page has to load. */
  release(): PullEvent | undefined {
    const event = this.armed;
    if (event) this.isLoading = true;
    else this.letGo();
    this.armed = undefined;
    return event;
  }

  loadEnd(): void {
    this.isLoading = false;
    this.letGo();
  }

  private letGo(): void {
    this.pull = undefined;
    this.shift = 0;
    this.isHeld = false;
  }
}

/**
 * Which entries of a long list are drawn: those near the screen. Entries that were drawn are known by their height;
 * the others are taken for as high as these are on average.
 */
export class ListWindow {
  private readonly heights = new Map<string, number>();
  private total = 0;

  /** `guess` is the height of an entry as long as none is known. */
  constructor(private readonly guess: number) {}

  measure(key: string, height: number): void {
    this.total += height - (this.heights.get(key) ?? 0);
    this.heights.set(key, height);
  }

  private get average(): number {
    return this.heights.size ? this.total / this.heights.size : this.guess;
  }

  /** The entries between two heights within the list, and the room that the others take before and after them. */
  range(keys: readonly string[], top: number, bottom: number): Range {
    const { average } = this;
    const range: Range = { start: 0, end: 0, before: 0, after: 0 };
    let height = 0;
    keys.forEach((key, place) => {
      const from = height;
      height += this.heights.get(key) ?? average;
      if (height <= top) {
        range.start = range.end = place + 1;
        range.before = height;
      } else if (from < bottom) range.end = place + 1;
      else range.after += height - from;
    });
    return range;
  }

  /** How far below the list's top an entry begins. */
  offset(keys: readonly string[], place: number): number {
    const { average } = this;
    return keys.slice(0, place).reduce((height, key) => height + (this.heights.get(key) ?? average), 0);
  }
}

export interface Range {
  start: number;
  end: number;
  before: number;
  after: number;
}

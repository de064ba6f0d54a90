/**
 * Which entries of a long list are drawn: those near the screen. Entries that were drawn are known by their height,
 * that of the others is guessed.
 */
export class ListWindow {
  private readonly heights = new Map<string, number>();

  constructor(private guess: number) {}

  measure(key: string, height: number): void {
    this.heights.set(key, height);
  }

  /** Guesses from what is known by now. This moves everything that follows an unknown entry. */
  learn(): void {
    const { size } = this.heights;
    if (size) this.guess = [...this.heights.values()].reduce((sum, height) => sum + height) / size;
  }

  private heightOf(key: string): number {
    return this.heights.get(key) ?? this.guess;
  }

  /** The entries between two heights within the list, and the room that the others take before and after them. */
  range(keys: readonly string[], top: number, bottom: number): Range {
    const range: Range = { start: 0, end: 0, before: 0, after: 0 };
    let height = 0;
    keys.forEach((key, place) => {
      const from = height;
      height += this.heightOf(key);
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
    return keys.slice(0, place).reduce((height, key) => height + this.heightOf(key), 0);
  }
}

export interface Range {
  start: number;
  end: number;
  before: number;
  after: number;
}

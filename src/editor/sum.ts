/** Sums of decimal numbers, without the noise that binary fractions leave in the last digits. */
import { withoutNoise } from '@/document/numbers';

/** A sum that stays exact however many numbers are added. */
export class Sum {
  private total = 0;
  /** What the additions have cut off. */
  private rest = 0;

  add(value: number): void {
    const total = this.total + value;
    const [large, small] = Math.abs(this.total) < Math.abs(value) ? [value, this.total] : [this.total, value];
    this.rest += large - total + small;
    this.total = total;
  }

  get value(): number {
    return withoutNoise(this.total + this.rest);
  }
}

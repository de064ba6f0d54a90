/** Quantities on pages over the camera. */
import { fixedDecimals, withoutNoise, withoutThousands } from '@/document/numbers';
import { isEmpty } from '@/document/values';
import { formHeader } from '@/fields/form';
import { NumberInput, type Value } from '@/fields/number-input';

/** A quantity with the decimals of the scan page, which may leave quantities as they are. */
export function scanPlaces(quantity: Value): Value {
  const places = Number(formHeader().numberbit);
  return places ? fixedDecimals(Number(withoutThousands(quantity)) || 0, places) : quantity;
}

/** What several quantities come to. */
export function totalOf(quantities: Iterable<unknown>): string | number {
  const sum = [...quantities].reduce<number>((sum, one) => sum + (Number(withoutThousands(one)) || 0), 0);
  return scanPlaces(withoutNoise(sum)) ?? '';
}

/** Whether a typed text is a negative number, or begins one. */
export const isNegative = (text: string) => /^[^\d.]*[-−]/.test(text);

/** The quantity of a scanned line, which the user types or changes by one. */
export class ScanQuantity extends NumberInput {
  /** The quantity as it came from the server, and as it stands in the list. */
  readonly scanned: Value;
  taken: Value;

  constructor(
    quantity: Value,
    protected readonly write: (quantity: Value) => void,
  ) {
    super({ title: '数量', dbtype: 'number', value: scanPlaces(quantity) });
    this.scanned = this.taken = this.datas.value;
  }

  /** What the user has changed. */
  get change(): number {
    return Number(this.taken) - Number(this.scanned) || 0;
  }

  step(by: 1 | -1): void {
    const quantity = withoutNoise((Number(this.taken) || 0) + by);
    if (quantity >= 0 || by > 0) this.put(quantity);
  }

  protected put(quantity: number): void {
    this.accept(String(scanPlaces(quantity)));
  }

  /** They are rounded when the input is left. */
  protected refusesDecimals(): boolean {
    return false;
  }

  /** An input that was emptied for a new number leaves the line as it is. */
  accept(value: Value): void {
    super.accept(value);
    if (isEmpty(value)) return;
    this.taken = value;
    this.write(value);
  }

  /** Goods have no negative quantity. The input shows one until it is left; the line keeps what it had. */
  take(text: string): string | undefined {
    if (!isNegative(text)) return this.takeNumber(text);
    this.refuse();
    return text;
  }

  protected takeNumber(text: string): string | undefined {
    return super.take(text);
  }

  /** What else comes of a negative quantity. */
  protected refuse(): void {}

  finished(value: Value): Value {
    return scanPlaces(value);
  }

  ended(): void {
    this.accept(this.datas.value);
  }
}

/** How much of a batch is taken. */
import { fixedDecimals, withoutThousands } from '@/document/numbers';
import { isNegative } from '@/editor/scan-quantity';
import { formHeader } from '@/fields/form';
import { NumberInput, type Value } from '@/fields/number-input';

/** A quantity with the decimals of the page, which may leave quantities as they are. */
export function withPlaces(quantity: unknown): string | number {
  const places = Number(formHeader().numberbit);
  const number = Number(withoutThousands(quantity)) || 0;
  return places ? fixedDecimals(number, places) : number;
}

export class BatchQuantity extends NumberInput {
  isFocused = false;

  constructor(
    title: string | undefined,
    quantity: unknown,
    private readonly write: (quantity: string | number, isLeft: boolean) => void,
  ) {
    super({ title, dbtype: 'number', value: withPlaces(quantity) });
  }

  focus(): void {
    super.focus();
    this.isFocused = true;
  }

  take(text: string): string | undefined {
    if (text === '' || (/\d/.test(text) && !isNegative(text))) return super.take(text);
    // That is no quantity: nothing is taken then. The input shows what was typed until it is left.
    this.accept(0);
    return text;
  }

  accept(value: Value): void {
    super.accept(value);
    this.write(withPlaces(value), false);
  }

  finished(value: Value): Value {
    return withPlaces(value);
  }

  ended(): void {
    this.isFocused = false;
    this.write(withPlaces(this.datas.value), true);
  }
}

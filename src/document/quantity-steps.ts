/**
 * How the user has changed the quantities of lines. What a scan brings meanwhile counts beside the steps that were taken
 * with the buttons; a quantity that was typed stands for itself.
 */
interface Changes {
  column: string;
  steps: number;
  /** How often it was typed. */
  typed: number;
}

/** By the keys of the rows. */
export type QuantityChanges = ReadonlyMap<string, Changes>;

const lines = new Map<string, Changes>();

/** Without steps, the quantity was typed. */
export function noteQuantity(row: string, column: string, by?: number): void {
  const { steps = 0, typed = 0 } = lines.get(row) ?? {};
  lines.set(row, { column, steps: steps + (by ?? 0), typed: typed + Number(by === undefined) });
}

export const noteChanges = (): QuantityChanges => new Map(lines);

/** The steps that were taken since, unless the quantity was typed. */
export function stepsSince(before: QuantityChanges, row: string): Omit<Changes, 'typed'> | undefined {
  const { steps = 0, typed = 0 } = before.get(row) ?? {};
  const now = lines.get(row);
  if (!now || now.typed !== typed || now.steps === steps) return undefined;
  return { column: now.column, steps: now.steps - steps };
}

/**
 * How the user has changed the quantities of lines. What a scan brings meanwhile counts beside the steps that were taken
 * with the buttons; a quantity that was typed stands for itself, with the steps that were taken from it.
 */
interface Changes {
  column: string;
  /** The steps since the quantity was typed or worked out. */
  steps: number;
  /** When that was; 0 for never. */
  since: number;
  isTyped: boolean;
  /** When the user has typed or stepped last. */
  changed: number;
}

/** By the keys of the rows. */
export type QuantityChanges = ReadonlyMap<string, Changes>;

const lines = new Map<string, Changes>();
/** Counts the changes. */
let time = 0;

const untouched = { steps: 0, since: 0, isTyped: false, changed: 0 };

/** Without steps, the quantity was typed. */
export function noteQuantity(row: string, column: string, by?: number): void {
  const before = lines.get(row) ?? untouched;
  const changed = ++time;
  const now =
    by === undefined ? { steps: 0, since: changed, isTyped: true } : { ...before, steps: before.steps + by };
  lines.set(row, { ...now, column, changed });
}

/**
 * For a quantity that follows from that of another row: the steps that count beside it. Nothing where it was typed after
 * the other one had changed: then it stands. What was entered before gives way.
 */
export function stepsBeside(row: string, column: string, source: string): number | undefined {
  const { changed } = lines.get(source) ?? untouched;
  const own = lines.get(row) ?? untouched;
  if (own.since > changed) return own.isTyped ? undefined : own.steps;
  lines.set(row, { ...untouched, column, since: ++time });
  return 0;
}

export const noteChanges = (): QuantityChanges => new Map(lines);

/** The steps that were taken since, unless the quantity was typed or worked out. */
export function stepsSince(
  before: QuantityChanges,
  row: string,
): Pick<Changes, 'column' | 'steps'> | undefined {
  const { steps, since } = before.get(row) ?? untouched;
  const now = lines.get(row);
  if (!now || now.since !== since || now.steps === steps) return undefined;
  return { column: now.column, steps: now.steps - steps };
}

/**
 * How the user has changed the quantities of lines. What a scan brings meanwhile counts beside the steps that were taken
 * with the buttons, and on top of a quantity that was typed before the code was read. One that was typed later stands for
 * itself, with the steps that were taken from it.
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

export interface QuantityChanges {
  /** By the keys of the rows. */
  lines: ReadonlyMap<string, Changes>;
  /** When the code was read that they are noted for. */
  read: number;
}

const lines = new Map<string, Changes>();
/** Counts the changes. */
let time = 0;

/** When the code was read that the server is being asked about. */
let asked: number | undefined;

/** Notes that a code is read. The function returned asks the server about it, one code at a time. */
export const noteCode =
  (read = time) =>
  async <Answer>(ask: () => Promise<Answer>): Promise<Answer> => {
    asked = read;
    try {
      return await ask();
    } finally {
      asked = undefined;
    }
  };

/** The same for rows that are still to be fetched: they may belong to the code that has just been answered. */
export const noteRows = () => noteCode(asked);

const untouched = { steps: 0, since: 0, isTyped: false, changed: 0 };

/** Without steps, the quantity was typed. The function returned takes that back. */
export function noteQuantity(row: string, column: string, by?: number): () => void {
  const old = lines.get(row);
  const before = old ?? untouched;
  const changed = ++time;
  const now =
    by === undefined ? { steps: 0, since: changed, isTyped: true } : { ...before, steps: before.steps + by };
  lines.set(row, { ...now, column, changed });
  return () => void (old ? lines.set(row, old) : lines.delete(row));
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

export const noteChanges = (): QuantityChanges => ({ lines: new Map(lines), read: asked ?? time });

/**
 * What the user has entered since for the quantity of a row: the steps, unless it was worked out meanwhile; or no steps,
 * where it was typed after the code had been read. Then it stands, whatever the code brings.
 */
export function entrySince(
  { lines: before, read }: QuantityChanges,
  row: string,
): { column: string; steps?: number } | undefined {
  const { steps, since } = before.get(row) ?? untouched;
  const now = lines.get(row);
  if (now?.isTyped && now.since > read) return { column: now.column };
  if (!now || now.since !== since || now.steps === steps) return undefined;
  return { column: now.column, steps: now.steps - steps };
}

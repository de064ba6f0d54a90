/**
 * The phases of a project: rows of a flat list that name the phase above them, which makes them a tree. Each phase below
 * the top has a number that tells its place, such as "2-1".
 */
type Row = readonly unknown[];

const isMissing = (cell: unknown) => cell === undefined || cell === null;

/** Servers write an identifier here as a number and there as a text; a phase at the top names 0, or nothing. */
function isSame(one: unknown, other: unknown): boolean {
  if (isMissing(one) || isMissing(other)) return isMissing(one) && isMissing(other);
  return typeof one === typeof other ? one === other : Number(one) === Number(other);
}

export class PhaseTree {
  /** The rows at the top. */
  readonly tops: Row[];
  private readonly numbers = new Map<string, string>();
  private readonly parents = new Set<string>();

  /** `id` and `parent` are the places of the columns that join the rows. */
  constructor(
    private readonly rows: readonly Row[],
    private readonly id: number,
    private readonly parent: number,
  ) {
    this.tops = rows.filter((row) => this.isTop(row));
    this.numberPhases();
  }

  isTop(row: Row): boolean {
    return isSame(row[this.parent], 0);
  }

  hasPhases(row: Row): boolean {
    return this.rows.some((other) => isSame(other[this.parent], row[this.id]));
  }

  /** All phases below one, each followed by its own. */
  below(row: Row, found = new Set([row])): Row[] {
    return this.rows.flatMap((other) => {
      if (found.has(other) || !isSame(other[this.parent], row[this.id])) return [];
      found.add(other);
      return [other, ...this.below(other, found)];
    });
  }

  numberOf(row: Row): string | undefined {
    return this.numbers.get(String(row[this.id]));
  }

  /** The same among the phases that have numbers. */
  hasNumberedPhases(row: Row): boolean {
    return this.parents.has(String(row[this.id]));
  }

  /** Only identifiers that are written alike count here. */
  private numberPhases(): void {
    const children = new Map<unknown, Row[]>();
    for (const row of this.rows) {
      const parent = row[this.parent];
      children.set(parent, [...(children.get(parent) ?? []), row]);
    }
    const seen = new Set<Row>();
    const enter = (row: Row, path: string) => {
      if (seen.has(row)) return;
      seen.add(row);
      const id = row[this.id];
      this.numbers.set(String(id), path.replace(/^1-/, ''));
      if (children.has(id)) this.parents.add(String(id));
      children.get(id)?.forEach((child, place) => enter(child, `${path}-${place + 1}`));
    };
    children.get(0)?.forEach((top) => enter(top, '1'));
  }
}

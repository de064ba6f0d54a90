type Marked = Record<symbol, unknown>;

/** A deep copy of records and lists as documents hold them. Marks that a list carries under symbols go along. */
export function clone<T>(value: T): T {
  if (Array.isArray(value)) {
    const copy = value.map(clone);
    for (const mark of Object.getOwnPropertySymbols(value)) {
      (copy as unknown as Marked)[mark] = (value as unknown as Marked)[mark];
    }
    return copy as T;
  }
  if (value === null || typeof value !== 'object') return value;
  const copy: Record<string, unknown> = {};
  for (const key of Object.keys(value)) copy[key] = clone((value as Record<string, unknown>)[key]);
  return copy as T;
}

/** Reads JSON text; nothing when it is missing, empty or unreadable. */
export function parseJson<T = unknown>(text: unknown): T | undefined {
  if (typeof text !== 'string' || !text) return undefined;
  try {
    return JSON.parse(text) as T;
  } catch {
    return undefined;
  }
}

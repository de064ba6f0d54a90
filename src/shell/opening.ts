/**
 * Server pages that were asked for and open when the server answers. If their opener closed before, none would open; and
 * who taps once more on a slow server doesn't want two.
 */
const asked = new Set<Promise<unknown>>();

export const isOpening = () => asked.size > 0;

/** Notes a request whose answer opens a page, until it has been dealt with. */
export function expectPage<T>(request: Promise<T>): Promise<T> {
  const forget = () => void asked.delete(end);
  const end = request.then(forget, forget);
  asked.add(end);
  return request;
}

export async function untilOpened(): Promise<void> {
  while (isOpening()) await Promise.all(asked);
}

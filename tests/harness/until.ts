import { vi } from 'vitest';

/** Milliseconds that a busy machine may take for what a user waits for. */
export const patience = 30_000;

/** Waits until a check holds: it throws nothing, and doesn't give false. Gives what it gave. */
export function until<Result>(check: () => Result | Promise<Result>): Promise<Result> {
  const late = new Error(`This never came true: ${check}`);
  return vi.waitFor(
    async () => {
      const result = await check();
      if (result === false) throw late;
      return result;
    },
    // What the check itself waits for ends first, and says more about it.
    { timeout: patience + 2000 },
  );
}

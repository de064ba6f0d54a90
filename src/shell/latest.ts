/** Questions to the server whose answer counts only until the same thing is asked again. */
import { toRaw } from 'vue';

const yesOrNo = [() => true, () => false] as const;

/**
 * Makes a function that asks questions of one kind, such as "the rows of this list" or "the price of this row":
 *
 *     const askPrice = latest();
 *     await askPrice(post(url, envelope), (answer) => setPrice(row, answer), row);
 *
 * The answer goes to `use`. When the same asker has asked again meanwhile, it is dropped, and so is a failure;
 * the call then ends with the newer one, so that what follows it finds the newest answer in place. Questions
 * without an asker replace each other. A newer question that fails takes nothing away: the older answer counts.
 */
export function latest() {
  const calls = new Map<unknown, Promise<void>>();

  return function ask<T>(question: Promise<T>, use: (answer: T) => unknown, asker?: unknown): Promise<void> {
    const key = toRaw(asker);
    const call = question.then(
      async (answer) => {
        const newer = calls.get(key)!;
        const isOvertaken = newer !== call && (await newer.then(...yesOrNo));
        if (!isOvertaken) await use(answer);
      },
      (failure: unknown) => {
        if (calls.get(key) !== call) return calls.get(key);
        throw failure;
      },
    );
    calls.set(key, call);
    return call;
  };
}
